namespace ContentBuilder.Sounds;

/// <summary>A sound file: its place below the content folder, and how its channels are made.</summary>
internal sealed record Piece(string Path, Func<float[][]> Render);
