namespace Engine;

public sealed partial class Stage
{
    /// <summary>Opens a web address. Set by the application, which knows its caches and servers.</summary>
    public Func<string, Task<Stream>>? OpenWebMedia { get; set; }

    /// <summary>The number of songs and videos that other threads are opening.</summary>
    public int OpeningMediaCount { get; internal set; }

    internal async Task<Stream> OpenMedia(string address)
    {
        if (!address.Contains("://", StringComparison.Ordinal))
            return Resources.FindStream(address) ?? throw new FileNotFoundException("No such packaged file.");
        if (OpenWebMedia is null || !address.StartsWith("https://", StringComparison.OrdinalIgnoreCase))
            throw new NotSupportedException("Only secure web addresses are played.");
        var stream = await OpenWebMedia(address);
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
