namespace Engine;

public enum TextureWrap
{
    /// <summary>The pixels at the edge go on.</summary>
    Clamp,
    Repeat,
    Mirror,
}
