namespace ContentBuilder.Songs;

/// A note of the melody. Its place and its length are beats of its bar.
internal readonly record struct Note(double At, double Beats, int Pitch, string Syllable)
{
    /// The syllable before is sung on.
    public bool IsSlur => Syllable == "_";

    /// Without words the first of the band has the tune.
    public bool IsSung => Syllable != ".";
}
