namespace ContentBuilder.Songs;

/// <summary>A note of the melody. Its place and its length are beats of its bar.</summary>
internal readonly record struct Note(double At, double Beats, int Pitch, string Syllable)
{
    /// <summary>The syllable before is sung on.</summary>
    public bool IsSlur => Syllable == "_";

    /// <summary>Without words the first of the band has the tune.</summary>
    public bool IsSung => Syllable != ".";
}
