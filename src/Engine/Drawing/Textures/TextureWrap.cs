namespace Engine;

public enum TextureWrap
{
    /// The pixels at the edge go on.
    Clamp,
    Repeat,
    Mirror,
}
