namespace ContentBuilder.Videos;

/// <summary>All that is seen at one moment. Two that are equal look the same, so they are drawn only once.</summary>
internal abstract record Picture
{
    public const int Width = 480, Height = 360;

    public abstract void Paint(Brush brush);
}
