using OggVorbisEncoder;

namespace ContentBuilder;

/// <summary>Writes Ogg Vorbis.</summary>
internal static class Vorbis
{
    private const int Portion = 1024;

    /// <summary>The encoder distorts stereo above this quality, and writes broken files from mono just below
    /// it.</summary>
    private const float Quality = 0.5f;

    /// <summary>The encoder leaves out half a block at the beginning.</summary>
    private const int LostFrames = 1024;

    /// <summary>What goes round and round has its own end before it, so that it begins as it continues.</summary>
    /// <param name="sound">One channel after the other.</param>
    /// <param name="rate">Samples a second.</param>
    /// <param name="isRound">Whether it does so.</param>
    /// <param name="remarks">What the file tells about itself; no player minds them.</param>
    public static byte[] File(
        float[][] sound, int rate = 44100, bool isRound = false, params (string Name, string Text)[] remarks)
    {
        float[][] channels =
            [.. sound.Select(c => (float[])[.. isRound ? c[^LostFrames..] : new float[LostFrames], .. c])];
        var info = VorbisInfo.InitVariableBitRate(channels.Length, rate, Quality);
        Comments comments = new();
        foreach (var (name, text) in remarks)
            comments.AddTag(name, text);
        OggStream pages = new(serialNumber: 1);
        pages.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        pages.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(comments));
        pages.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        using MemoryStream file = new();
        Write(pages, file, all: true);
        var state = ProcessingState.Create(info);
        for (var at = 0; at < channels[0].Length; at += Portion)
        {
            state.WriteData(channels, Math.Min(Portion, channels[0].Length - at), at);
            Pack(state, pages, file);
        }

        state.WriteEndOfStream();
        Pack(state, pages, file);
        Write(pages, file, all: true);
        return file.ToArray();
    }

    private static void Pack(ProcessingState state, OggStream pages, Stream file)
    {
        while (!pages.Finished && state.PacketOut(out var packet))
        {
            pages.PacketIn(packet);
            Write(pages, file, all: false);
        }
    }

    private static void Write(OggStream pages, Stream file, bool all)
    {
        while (pages.PageOut(out var page, all))
        {
            file.Write(page.Header);
            file.Write(page.Body);
        }
    }
}
