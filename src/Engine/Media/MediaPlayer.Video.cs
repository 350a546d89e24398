using System.Text;

namespace Engine;

// Shows the pictures and subtitles of videos.
public sealed partial class MediaPlayer
{
    private const string SubtitleFile = ".srt";

    private VideoPictureDecoder? _pictures;
    private bool _hasShownPicture;

    /// <summary>The graphic that shows the pictures of a video.</summary>
    public VideoImage? Screen { get; set; }

    public IReadOnlyList<SubtitleTrack> SubtitleTracks { get; private set; } = [];

    /// <summary>The track whose subtitles are shown, or null for none.</summary>
    public SubtitleTrack? ActiveSubtitles { get; set; }

    /// <summary>The current subtitle, or an empty text.</summary>
    public string Subtitle { get; private set; } = "";

    /// <summary>Reads the subtitles from the file beside the video that has the same name. Returns null if there is
    /// none.</summary>
    private static async Task<SubtitleTrack?> FindSubtitles(string source)
    {
        var path = source.AsSpan(0, source.AsSpan().IndexOfAny('?', '#') is >= 0 and var end ? end : source.Length);
        var dot = path.LastIndexOf('.');
        if (dot <= path.LastIndexOf('/'))
            return null;
        try
        {
            using StreamReader reader = new(
                await Stage.Running.OpenMedia(string.Concat(path[..dot], SubtitleFile, source.AsSpan(path.Length))),
                Encoding.UTF8);
            return SubtitleTrack.Parse(await reader.ReadToEndAsync());
        }
        catch (Exception)
        {
            // Most videos have no subtitles.
            return null;
        }
    }

    private void ShowVideo(VideoFile? file, SubtitleTrack? subtitles)
    {
        _pictures = file is null ? null : new VideoPictureDecoder(file);
        SubtitleTracks = subtitles is null ? [] : [subtitles];
    }

    private void ClearVideo()
    {
        _pictures = null;
        _hasShownPicture = false;
        SubtitleTracks = [];
        ActiveSubtitles = null;
        Subtitle = "";
        if (Screen.IsAlive())
            Screen.Picture = null;
    }

    private void ShowPicture()
    {
        // Frames that aren't shown need no new picture.
        if (_hasShownPicture && Stage.Running.Renderer.IsSuspended)
            return;
        if (!Screen.IsAlive() || _pictures?.Next(Time, Stage.Running.Mixer.WaitsForDecoders) is not { } picture)
            return;
        Screen.Picture = picture;
        if (_hasShownPicture)
            return;
        _hasShownPicture = true;
        PostEvent(MediaEvent.FirstPictureShown);
    }

    private void UpdateSubtitle()
    {
        var subtitle = ActiveSubtitles?.TextAt(Time) ?? "";
        if (subtitle == Subtitle)
            return;
        Subtitle = subtitle;
        PostEvent(MediaEvent.SubtitleChanged);
    }
}
