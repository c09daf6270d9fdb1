// The base mesh comes from an npm package. It is fetched once, checked, and reduced to one small file in the user's
// cache; nobody ever sees more of it than that file holds.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/draw/MeshData.h"

namespace press::cast {

// Nobody is shown undressed, so whatever models or names what clothes cover is neither read nor kept.
bool IsRefused(std::string_view name);

// The bodysuit that everybody wears, on the unshaped base mesh: above zero inside, in decimetres from its edge. Faces
// beneath it are never kept.
float InsideBodysuit(glm::vec3 rest);

// Ends with a message when the file is not the one that was locked (sha512, base 64).
void CheckPackage(const std::filesystem::path& file, const std::string& locked);

// What is left of the base mesh. Parts "head" and "limbs" are skin, "cloth" is a smooth surface over the whole figure.
// Shapes are the targets that recipes may use. Cuts list vertices: those around a bone's joint ("joint BONE PARENT"),
// those at its tip ("tip BONE"), and the rims of lids and lips.
engine::MeshData LoadSource();

}  // namespace press::cast
