namespace ContentBuilder.Files;

/// <summary>A file below the content folder that takes time to make, and the text that it is made from beside the
/// program.</summary>
internal sealed record Product(string Path, Func<byte[]> Make)
{
    public string MadeFrom { get; init; } = "";
}
