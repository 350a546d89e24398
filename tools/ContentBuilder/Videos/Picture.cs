namespace ContentBuilder.Videos;

/// <summary>A picture of a video. Equal pictures look the same, and are drawn only once.</summary>
internal abstract record Picture
{
    public const int Width = 480, Height = 360;

    public abstract void Paint(Brush brush);
}
