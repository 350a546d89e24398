namespace Engine;

/// Runs the real scenes without a window: a test steps the clock, moves the pointer and looks at the picture.
public sealed partial class HeadlessHost : IHost, IDisposable
{
    public static readonly TimeSpan FrameTime = TimeSpan.FromSeconds(1) / 60;

    public HeadlessHost(int width = 412, int height = 892, float density = 1)
    {
        Time = new SteppedTime(new DateTimeOffset(2030, 5, 15, 10, 0, 0, TimeSpan.Zero));
        Stage = new Stage(new Surface(width, height, density), this, Time);
    }

    public SteppedTime Time { get; }

    public Stage Stage { get; }

    public void Step(int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            Time.Advance(FrameTime);
            Stage.Frame();
        }
    }

    /// The last frame as a PNG file.
    public byte[] Png() => Stage.Surface.ToPng();

    public void Dispose() => Stage.Dispose();
}
