namespace Tirro.Tune;

/// <summary>The note that is heard: its name large, its octave small, on a disc with a frame.</summary>
public sealed class TunerNote : Component
{
    private string? _shown;

    public required TextLabel Letter { get; init; }

    public required TextLabel Octave { get; init; }

    public required RoundedImage Frame { get; init; }

    /// <summary>In place of a name while the page only listens.</summary>
    public required SceneObject Listening { get; init; }

    /// <summary>"C# 4", or nothing.</summary>
    public void Show(string name)
    {
        if (name == _shown)
            return;
        _shown = name;
        var parts = name.Split(' ');
        Letter.Text = parts[0].Replace("#", "<sup>#</sup>");
        Octave.Text = parts.Length > 1 ? parts[1] : "";
        Listening.Active = name.Length == 0;
    }

    public void ShowFrame(bool inTune) =>
        Frame.Colour = ColorStyler.GetColor(inTune ? "tuner-frame-in-tune" : "tuner-frame-idle");
}
