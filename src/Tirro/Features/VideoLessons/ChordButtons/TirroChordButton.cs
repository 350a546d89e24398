using Orvo.Remoting.Storage;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>One of the chords to choose from, in its colour.</summary>
public sealed class TirroChordButton : Behaviour
{
    private ChordInfo _chordInfo;
    private bool _selected;

    public required TextLabel Text { get; init; }

    public required RoundedImage Image { get; init; }

    /// <summary>Around the chosen one.</summary>
    public required SceneObject Border { get; init; }

    public SceneEvent<ChordInfo> ButtonClicked { get; init; } = new();

    public string ChordName => _chordInfo.chordName ?? "";

    /// <summary>Nobody has chosen the new chord yet.</summary>
    public void SetDetails(ChordInfo info)
    {
        _chordInfo = info;
        _selected = false;
        Text.Text = ChordNames.Printed(ChordName);
        Image.Colour = Theme.ChordColour(ChordName);
        Border.Active = false;
    }

    public void SetSelected() => Border.Active = _selected = true;

    public void OnClicked()
    {
        if (!_selected)
            ButtonClicked.Raise(_chordInfo);
    }
}
