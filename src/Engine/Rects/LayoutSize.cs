namespace Engine;

/// <summary>How much room something wants along one axis. Below 0: it has no wish.</summary>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible = 0)
{
    public static readonly LayoutSize None = new(-1, -1, -1);
}
