namespace ContentBuilder.Videos;

/// <summary>The pictures of a video at an even pace, while it is being made.</summary>
internal sealed class Film
{
    public const int Pace = 25;

    private readonly List<Picture> _pictures = [];

    public IReadOnlyList<Picture> Pictures => _pictures;

    public double Second => (double)_pictures.Count / Pace;

    /// <summary>What the camera looks at.</summary>
    public required IScene Scene { get; set; }

    /// <summary>Whatever moves is told how much of the time is over.</summary>
    public void Run(double seconds, Action<float>? move = null)
    {
        var count = Math.Max(1, (int)Math.Round(seconds * Pace));
        for (var i = 1; i <= count; i++)
        {
            move?.Invoke((float)i / count);
            _pictures.Add(Scene.Now(Second));
        }
    }

    public void RunUntil(double second)
    {
        while (Second < second)
            _pictures.Add(Scene.Now(Second));
    }
}
