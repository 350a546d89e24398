namespace Orvo.AssetManagement;

/// A picture in a catalogue. The format ends its address and has its own dot.
public readonly record struct ImageData(string ImageName, string Format, IReadOnlyList<string> Tags, string Blurhash);
