namespace ContentBuilder.Sounds;

/// A sound file: its place below the content folder, and how its channels are made.
internal sealed record Piece(string Path, Func<float[][]> Render);
