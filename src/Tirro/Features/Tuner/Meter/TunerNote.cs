namespace Tirro.Tuner;

/// <summary>The note that is heard: its name large, its octave small, on a disc with a frame.</summary>
public sealed class TunerNote : Component
{
    private string? _shown;

    public required TextLabel Letter { get; init; }

    public required TextLabel Octave { get; init; }

    public required RoundedImage Frame { get; init; }

    /// <summary>Shown in place of a name while nothing is heard.</summary>
    public required SceneObject Listening { get; init; }

    /// <summary>Shows a name such as "C# 4", or that the page listens if it is empty.</summary>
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
