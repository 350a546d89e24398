namespace Tirro.PlayAlong;

/// <summary>A few words about the chosen version.</summary>
public sealed class SongTypeTooltip : Behaviour
{
    private TextLabel? _textMesh;

    public void SetToolTipText(string text)
    {
        _textMesh ??= Object.Get<TextLabel>();
        _textMesh?.Text = text;
    }
}
