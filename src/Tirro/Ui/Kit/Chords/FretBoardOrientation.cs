/*
 * Tells whether a fretboard stands upright or lies on its side.
 */
namespace Tirro.UI;

public enum FretBoardOrientation
{
    Vertical,
    Horizontal,
}
