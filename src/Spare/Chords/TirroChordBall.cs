namespace Tirro.UI;

/// <summary>A chord's name on the colour of its root, and nothing else.</summary>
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
