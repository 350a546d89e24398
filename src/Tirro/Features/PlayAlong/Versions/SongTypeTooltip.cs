using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>Explains the chosen version of the song's sound, or why no sound is heard.</summary>
public sealed class SongTypeTooltip : Behaviour
{
    private TextLabel? _textMesh;
    private string _text = "";

    public void SetToolTipText(string text)
    {
        _text = text;
        Show();
    }

    protected override void EnableStep()
    {
        Stage.Running.SoundDevicesChanged += Show;
        Show();
    }

    protected override void DisableStep() => Stage.Running.SoundDevicesChanged -= Show;

    private void Show()
    {
        _textMesh ??= Object.Get<TextLabel>();
        _textMesh?.Text = SoundProblem.Message ?? _text;
    }
}
