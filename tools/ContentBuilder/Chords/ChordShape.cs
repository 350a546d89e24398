namespace ContentBuilder.Chords;

/// <summary>Where the fingers are for a chord: frets and finger numbers, from the string nearest to the player's chin
/// on.</summary>
internal readonly record struct ChordShape(string Frets, string Fingers)
{
    public int Fret(int @string) => Frets[@string] - '0';

    public int Finger(int @string) => Fingers[@string] - '0';
}
