// The sources that each kind of job is made by, as part of its key: who changes how noses are made sees new heads, and
// no garment is sewn anew.
#pragma once

namespace press::cast {

// clang-format off
// Whom all this is made for, and how what is made becomes a mesh, a picture and an item of the wardrobe.
inline constexpr char figureCode[] = {
#embed "Cast.cpp"
    ,
#embed "Draft.cpp"
    ,
#embed "Draft.h"
    ,
#embed "Figure.cpp"
    ,
#embed "Figure.h"
    ,
#embed "Icon.cpp"
    ,
#embed "Icon.h"
    ,
#embed "Picture.cpp"
    ,
#embed "Picture.h"
    ,
#embed "Source.cpp"
    ,
#embed "Source.h"
    ,
#embed "Surface.cpp"
    ,
#embed "Surface.h"
    ,
#embed "Wardrobe.cpp"
    ,
#embed "Warp.cpp"
    ,
#embed "Warp.h"
    ,
#embed "../../engine/draw/MeshData.cpp"
    ,
#embed "../../engine/draw/MeshData.h"
    ,0};

inline constexpr char headCode[] = {
#embed "Head.cpp"
    ,
#embed "Head.h"
    ,0};

inline constexpr char paintCode[] = {
#embed "Fabric.cpp"
    ,
#embed "Hair.cpp"
    ,
#embed "Hair.h"
    ,
#embed "Head.cpp"
    ,
#embed "Head.h"
    ,
#embed "Paint.cpp"
    ,
#embed "../art/Drawing.cpp"
    ,0};

inline constexpr char hairCode[] = {
#embed "Hair.cpp"
    ,
#embed "Hair.h"
    ,
#embed "Solids.cpp"
    ,0};

inline constexpr char clothCode[] = {
#embed "Body.cpp"
    ,
#embed "Pattern.cpp"
    ,
#embed "Pattern.h"
    ,
#embed "Tailor.cpp"
    ,
#embed "Tailor.h"
    ,
#embed "Trim.cpp"
    ,0};

inline constexpr char shoeCode[] = {
#embed "Body.cpp"
    ,
#embed "Shoes.cpp"
    ,
#embed "Trim.cpp"
    ,0};

inline constexpr char extraCode[] = {
#embed "Body.cpp"
    ,
#embed "Extras.cpp"
    ,
#embed "Hair.cpp"
    ,
#embed "Hair.h"
    ,
#embed "Solids.cpp"
    ,
#embed "Trim.cpp"
    ,0};

// clang-format on

}  // namespace press::cast
