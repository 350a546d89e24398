/*
 * Shows one chord and reports clicks on it until it is selected. The handler refills its buttons
 * through SetDetails, which clears each selection, and then calls SetSelected on the current one.
 */
using Orvo.Remoting.Storage;
using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>A chord's button, in the chord's colour.</summary>
public sealed class TirroChordButton : Behaviour
{
    private ChordInfo _chordInfo;
    private bool _isSelected;

    public required TextLabel Text { get; init; }

    public required RoundedImage Image { get; init; }

    /// <summary>The border of the selected button.</summary>
    public required SceneObject Border { get; init; }

    public SceneEvent<ChordInfo> ButtonClicked { get; init; } = new();

    public string ChordName => _chordInfo.chordName ?? "";

    /// <summary>Shows another chord, and clears the selection.</summary>
    public void SetDetails(ChordInfo info)
    {
        // Has to be set first, because ChordName, which gives the text and the colour below, reads
        // it.
        _chordInfo = info;
        _isSelected = false;
        Text.Text = ChordNames.GetPrintedName(ChordName);
        Image.Colour = Theme.ChordColour(ChordName);
        Border.Active = false;
    }

    public void SetSelected() => Border.Active = _isSelected = true;

    public void OnClicked()
    {
        // A click on the chord already chosen is ignored.
        if (!_isSelected)
            ButtonClicked.Raise(_chordInfo);
    }
}
