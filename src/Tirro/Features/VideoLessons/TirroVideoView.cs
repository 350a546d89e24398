using Modules.Content.Music;
using Modules.Init;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.VideoLessons;

/// <summary>Finds the video or the chords that the page's URL names.</summary>
public sealed class TirroVideoView : TirroVideoViewLink.SceneView, IPageOpened
{
    private const string HostedRoute = "video/vimeo/";

    private readonly Observable<TirroVideoViewModelData> _model = new(new());

    /// <summary>Counts the opened URLs, so that results for an earlier one are dropped.</summary>
    private int _openCount;

    public required PlayerType Kind { get; init; }

    /// <summary>The folder of the playlists in the assets.</summary>
    public string PlaylistFolder { get; init; } = "";

    public TirroVideoViewContent? ViewContent => ContentViewObject?.Get<TirroVideoViewContent>();

    public void Opened(Url url)
    {
        if (Kind == PlayerType.Chords)
            LoadUrl(url);
        else if (Kind == PlayerType.Playlist)
            OpenPlaylist(url);
        else
            OpenVimeo(url);
    }

    /// <summary>Opens the chords of a song.</summary>
    public void LoadUrl(Url url) => Open(() => FindChords(url)).LogErrors();

    /// <summary>Opens a video of a playlist, with the next lesson.</summary>
    public void OpenPlaylist(Url url) => Open(() => FindLessons(url)).LogErrors();

    /// <summary>Opens a single video.</summary>
    public void OpenVimeo(Url url) => Open(() => FindVideo(url)).LogErrors();

    /// <summary>Reads the lessons of a playlist. Elements without a video are skipped.</summary>
    public static IReadOnlyList<LessonInfo> ScrapePlaylist(JsonNode playlist) =>
    [
        .. playlist["content"].Items.Where(static lesson => lesson.Has("video_url")).Select(static lesson =>
            new LessonInfo(lesson["link"].AsText, lesson["video_url"].AsText, lesson["title"].AsText)),
    ];

    public override IMutableObservable<TirroVideoViewModelData> CreateViewModel() => _model;

    private static async Task<TirroVideoViewModelData> FindChords(Url url)
    {
        if (!url.GetQueryParameters().Any())
            return new();
        var id = url.GetQueryFirstParameter("id") ?? throw UnknownUrl(url);
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(TirroVideoView));
        return new([], -1, [.. music.MusicAttributesForSong(music.SongForId(id)).Chords], PlayerType.Chords);
    }

    private async Task<TirroVideoViewModelData> FindLessons(Url url)
    {
        if (url.Path.Length == 0)
            throw UnknownUrl(url);
        var lessons = ScrapePlaylist(await SceneData.AssetProvider.Json(PlaylistFolder + url.Path));
        // Without a number, the first video is opened.
        _ = int.TryParse(url.GetQueryFirstParameter("p"), out var number);
        // The lessons know which one is next. WhenAny also continues if they can't be loaded.
        if (ActivityDataManager.Instance is { } path)
            await Task.WhenAny(path.DataLoaded);
        var index = Math.Max(1, number) - 1;
        if (index >= lessons.Count)
            throw UnknownUrl(url);
        return lessons.ElementAtOrDefault(index) is { } video && FindNextLesson(video) is { } next
            ? new([video, next], 0, [], PlayerType.Playlist)
            : new(lessons, index, [], PlayerType.Playlist);
    }

    /// <summary>Finds the next lesson of the learning path, which may not be a video.</summary>
    private static LessonInfo? FindNextLesson(LessonInfo video)
    {
        var url = Url.Parse(video.LessonUrl);
        if (ActivityDataManager.Instance is not { } path
            || !int.TryParse(url.GetQueryFirstParameter("lesson_number"), out var number))
        {
            return null;
        }

        var module = url.GetQueryFirstParameter("collection") ?? "";
        var next = path.FindLesson(path.GetLessonAfter(number, module), module);
        if (next.Url.Length == 0)
            return null;
        var link = LearnCardRenderer.LinkOf(new(next.Url), next.Node);
        return new(link, "", next.Node["title"].AsText);
    }

    private static async Task<TirroVideoViewModelData> FindVideo(Url url)
    {
        // The path is appended to the videos' folder, and must not lead out of it.
        if (url.Path.Length == 0 || url.Path.StartsWith('/') || url.Path.Contains("..") || url.Path.Contains(':'))
            throw UnknownUrl(url);
        var title = (await StrumTutorials.Read()).StrumInfoFromUrl(url.Path)?.title ?? "";
        return new([new("", HostedRoute + url.Path, title)], 0, [], PlayerType.Vimeo);
    }

    private static NotSupportedException UnknownUrl(Url url) => new($"[TirroVideoView] Unknown Url type {url}");

    private async Task Open(Func<Task<TirroVideoViewModelData>> find)
    {
        var openCount = ++_openCount;
        // Clears the last video when the page opens.
        if (!ActiveAndEnabled)
            _model.Value = new();
        TirroVideoViewModelData model;
        try
        {
            model = await find();
        }
        catch (Exception error)
        {
            Log.Warning($"[Video] There is nothing to show: {error.Message}");
            model = new() { Retry = () => Open(find).LogErrors() };
        }

        if (openCount == _openCount)
            _model.Value = model;
    }
}
