namespace Tirro.Practice;

/// <summary>A button for a chord, a root or a kind of chords, which can be selected.</summary>
public sealed class ChordSelectionButton : Behaviour
{
    private const float FadeSeconds = 0.2f;

    /// <summary>Drawn over the button while it is selected.</summary>
    public required Group Selected { get; init; }

    public required TextLabel ChordText { get; init; }

    public required Colour TextColour { get; init; }

    public required Colour SelectedTextColour { get; init; }

    /// <summary>The name of the chord, the root or the kind.</summary>
    public required string Chord { get; init; }

    /// <summary>The names of the button's root: two for a sharp and its flat.</summary>
    public IReadOnlyList<string> Chords { get; init; } = [];

    public bool IsSelected { get; private set; }

    public void SetText(string text) => ChordText.Text = text;

    public void Select() => Show(true);

    public void Unselect() => Show(false);

    private void Show(bool isSelected)
    {
        if (isSelected == IsSelected)
            return;
        IsSelected = isSelected;
        Stage.Running.Tweens.Kill(this);
        Selected.TweenAlpha(isSelected ? 1 : 0, FadeSeconds).OwnedBy(this);
        ChordText.TweenColour(isSelected ? SelectedTextColour : TextColour, FadeSeconds).OwnedBy(this);
    }
}
