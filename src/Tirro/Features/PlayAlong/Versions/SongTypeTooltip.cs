namespace Tirro.PlayAlong;

/// A few words about the chosen version.
public sealed class SongTypeTooltip : Behaviour
{
    private TextLabel? _textMesh;

    public void SetToolTipText(string text)
    {
        _textMesh ??= Object.Get<TextLabel>();
        _textMesh?.Text = text;
    }
}
