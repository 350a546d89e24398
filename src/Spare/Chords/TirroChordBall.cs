namespace Tirro.UI;

/// <summary>Shows a chord's name on the colour of its root.</summary>
public sealed class TirroChordBall : BasicBehaviour
{
    public required TextLabel Text { get; init; }

    public required Graphic Image { get; init; }

    public void SetChord(string chordName)
    {
        Text.Text = chordName;
        Image.Colour = Theme.ChordColour(chordName);
    }
}
