namespace Tirro.Practice;

/// <summary>Stands for a chord, a root or a kind of chords, and shows which one is chosen.</summary>
public sealed class ChordSelectionButton : Behaviour
{
    private const float FadeTime = 0.2f;

    /// <summary>The look of the chosen one, above the other.</summary>
    public required Group Selected { get; init; }

    public required TextLabel ChordText { get; init; }

    public required Colour TextColour { get; init; }

    public required Colour SelectedTextColour { get; init; }

    public required string Chord { get; init; }

    /// <summary>The names of the root that the button stands for, as a sharp and its flat.</summary>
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
        Selected.TweenAlpha(isSelected ? 1 : 0, FadeTime).OwnedBy(this);
        ChordText.TweenColour(isSelected ? SelectedTextColour : TextColour, FadeTime).OwnedBy(this);
    }
}
