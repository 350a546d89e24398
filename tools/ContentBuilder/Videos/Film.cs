namespace ContentBuilder.Videos;

/// <summary>Records the pictures of a video.</summary>
internal sealed class Film
{
    /// <summary>The number of pictures per second.</summary>
    public const int Pace = 25;

    private readonly List<Picture> _pictures = [];

    public IReadOnlyList<Picture> Pictures => _pictures;

    public double Second => (double)_pictures.Count / Pace;

    /// <summary>The scene that is recorded.</summary>
    public required IScene Scene { get; set; }

    /// <summary>Records the scene for some seconds.</summary>
    /// <param name="move">Called before each picture with the elapsed part of the time, from 0 to 1.</param>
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
