namespace Tirro.UI;

/// <summary>A chord ball, which is a circle with the name of a chord, in the colour of its root note.</summary>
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
