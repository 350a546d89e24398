namespace Engine;

// Opens songs and videos.
public sealed partial class Stage
{
    /// <summary>Opens a song or video from its URL. Set by the application, which knows its caches and
    /// servers.</summary>
    public Func<string, Task<Stream>>? OpenWebMedia { get; set; }

    /// <summary>The number of songs and videos that other threads are opening.</summary>
    public int OpeningMediaCount { get; internal set; }

    /// <summary>Opens a song or video as a stream that can seek.</summary>
    /// <param name="source">An https URL, or the path of a packaged file.</param>
    internal async Task<Stream> OpenMedia(string source)
    {
        if (!source.Contains("://", StringComparison.Ordinal))
            return Resources.FindStream(source) ?? throw new FileNotFoundException($"There is no file \"{source}\".");
        if (OpenWebMedia is null || !source.StartsWith("https://", StringComparison.OrdinalIgnoreCase))
            throw new NotSupportedException($"Only https URLs are played, not \"{source}\".");
        var stream = await OpenWebMedia(source);
        if (stream.CanSeek)
            return stream;
        await using (stream)
        {
            MemoryStream buffer = new();
            await stream.CopyToAsync(buffer);
            buffer.Position = 0;
            return buffer;
        }
    }
}
