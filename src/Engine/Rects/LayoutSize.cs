namespace Engine;

/// <summary>The space that an object asks for along an axis. Values below 0 aren't set. The flexible part is a share of
/// the space that remains.</summary>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible = 0)
{
    public static readonly LayoutSize None = new(-1, -1, -1);
}
