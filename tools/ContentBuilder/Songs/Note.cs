namespace ContentBuilder.Songs;

/// A note of the melody. Its place and its length are beats of its bar; without a syllable it goes on with the last.
internal readonly record struct Note(double At, double Beats, int Pitch, string Syllable);
