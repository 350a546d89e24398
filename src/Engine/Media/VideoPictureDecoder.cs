namespace Engine;

/// <summary>Decodes the pictures of a video on another thread. Late pictures are skipped, and repeated ones are decoded
/// once.</summary>
internal sealed class VideoPictureDecoder(VideoFile file)
{
    private Task<Texture?>? _work;
    private long _decodedOffset = -1;

    /// <summary>Returns a new picture once it is decoded, or null. Begins to decode the picture for this time if no
    /// other one is being decoded.</summary>
    public Texture? Next(double seconds, bool waitsForDecoder)
    {
        // The small addition keeps rounding errors from choosing the picture before.
        var index = Math.Clamp((int)(seconds * file.FrameRate + 0.001), 0, file.PictureCount - 1);
        if (_work is null && file.PictureOffset(index) is var offset && offset != _decodedOffset)
        {
            _decodedOffset = offset;
            _work = Task.Run(() => Decode(index));
        }

        if (waitsForDecoder)
            _work?.Wait();
        if (_work is not { IsCompleted: true })
            return null;
        var picture = _work.Result;
        _work = null;
        return picture;
    }

    private Texture? Decode(int index)
    {
        try
        {
            return Texture.Decode(file.ReadPicture(index));
        }
        catch (ObjectDisposedException)
        {
            return null;
        }
        catch (Exception error)
        {
            Log.Warning($"[Media] Picture {index} of the video can't be decoded: {error.Message}");
            return null;
        }
    }
}
