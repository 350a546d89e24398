namespace Engine;

/// <summary>The pictures of a video, decoded beside the main thread. One that comes too late is left out, and one that
/// stays is decoded once.</summary>
internal sealed class VideoPictures(VideoFile file)
{
    private Task<Texture?>? _work;
    private long _decodedOffset = -1;

    /// <summary>A new picture, if there is one, for this second of the video.</summary>
    public Texture? Next(double seconds, bool waits)
    {
        var index = Math.Clamp((int)(seconds * file.FrameRate + 0.001), 0, file.PictureCount - 1);
        if (_work is null && file.PictureOffset(index) is var place && place != _decodedOffset)
        {
            _decodedOffset = place;
            _work = Task.Run(() => Decode(index));
        }

        if (waits)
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
            Log.Warning($"[Media] Picture {index} is left out: {error.Message}");
            return null;
        }
    }
}
