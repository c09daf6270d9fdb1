/*
 * Declares interface classes by name, so headers can mention them without including them.
 */
#pragma once

namespace engine {

class Batch;
class Canvas;
class EventSystem;
class Fonts;
class Graphic;
class Interface;
class LetterAtlas;
class Material;
class Texture;

}  // namespace engine
