using ContentBuilder.Chords;

namespace ContentBuilder.Songs;

/// Chords stand with the beat at which they begin.
internal sealed record Bar(Metre Metre, (double At, ChordName Name)[] Chords, Note[] Notes);
