using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Orvo.UI;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Practice;

using Orvo.Core;

/// <summary>The video page in the scene: finds out what its address asks for.</summary>
public sealed class TirroVideoView : TirroVideoViewLink.SceneView, IPageOpened
{
    private const string Hosted = "video/vimeo/";

    private readonly Observable<TirroVideoViewModelData> _shown = new(new());

    /// <summary>What comes for a former address is dropped.</summary>
    private int _opened;

    /// <summary>What its addresses stand for.</summary>
    public required PlayerType Kind { get; init; }

    /// <summary>Where the playlists are among the assets.</summary>
    public string PlaylistFolder { get; init; } = "";

    public TirroVideoViewContent? ViewContent => ContentViewObject?.Get<TirroVideoViewContent>();

    public void Opened(Url address)
    {
        if (Kind == PlayerType.Chords)
            LoadUrl(address);
        else if (Kind == PlayerType.Playlist)
            OpenPlaylist(address);
        else
            OpenVimeo(address);
    }

    /// <summary>The chords of a song.</summary>
    public void LoadUrl(Url url) => Open(() => ChordsOf(url)).LogErrors();

    /// <summary>One video of a list, with a way to the next.</summary>
    public void OpenPlaylist(Url url) => Open(() => LessonsOf(url)).LogErrors();

    /// <summary>A single video.</summary>
    public void OpenVimeo(Url url) => Open(() => VideoOf(url)).LogErrors();

    /// <summary>Elements without a video are no lessons.</summary>
    public static IReadOnlyList<LessonInfo> ScrapePlaylist(JsonNode playlist) =>
    [
        .. playlist["content"].Items.Where(static lesson => lesson.Has("video_url")).Select(static lesson =>
            new LessonInfo(lesson["link"].AsText, lesson["video_url"].AsText, lesson["title"].AsText)),
    ];

    public override IMutableObservable<TirroVideoViewModelData> CreateViewModel() => _shown;

    private static async Task<TirroVideoViewModelData> ChordsOf(Url url)
    {
        if (!url.GetQueryParameters().Any())
            return new();
        var id = url.GetQueryFirstParameter("id") ?? throw Unknown(url);
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(TirroVideoView));
        return new([], -1, [.. music.MusicAttributesForSong(music.SongForId(id)).Chords], PlayerType.Chords);
    }

    private async Task<TirroVideoViewModelData> LessonsOf(Url url)
    {
        if (url.Path.Length == 0)
            throw Unknown(url);
        var lessons = ScrapePlaylist(await SceneData.AssetProvider.Json(PlaylistFolder + url.Path));
        // Without a number it is the first.
        _ = int.TryParse(url.GetQueryFirstParameter("p"), out var number);
        // A link may lead here before the path has come, which knows what is next.
        if (ActivityDataManager.Instance is { } path)
            await Task.WhenAny(path.DataLoaded);
        var place = Math.Max(1, number) - 1;
        if (place >= lessons.Count)
            throw Unknown(url);
        return lessons.ElementAtOrDefault(place) is { } video && LessonAfter(video) is { } next
            ? new([video, next], 0, [], PlayerType.Playlist)
            : new(lessons, place, [], PlayerType.Playlist);
    }

    /// <summary>On the path other lessons stand between the videos, and nobody shall miss them.</summary>
    private static LessonInfo? LessonAfter(LessonInfo video)
    {
        var address = Url.Parse(video.LessonUrl);
        if (ActivityDataManager.Instance is not { } path
            || !int.TryParse(address.GetQueryFirstParameter("lesson_number"), out var number))
        {
            return null;
        }

        var module = address.GetQueryFirstParameter("collection") ?? "";
        var next = path.FindLesson(path.GetLessonAfter(number, module), module);
        if (next.Address.Length == 0)
            return null;
        var link = LearnCardRenderer.LinkOf(JsonNode.Object(("data_link", next.Address)), next.Node);
        return new(link, "", next.Node["title"].AsText);
    }

    private static async Task<TirroVideoViewModelData> VideoOf(Url url)
    {
        // It is joined to the place where the videos are, and may not lead out of it.
        if (url.Path.Length == 0 || url.Path.StartsWith('/') || url.Path.Contains("..") || url.Path.Contains(':'))
            throw Unknown(url);
        var title = (await StrumTutorials.Read()).StrumInfoFromUrl(url.Path)?.title ?? "";
        return new([new("", Hosted + url.Path, title)], 0, [], PlayerType.Vimeo);
    }

    private static NotSupportedException Unknown(Url url) => new($"[TirroVideoView] Unknown Url type {url}");

    private async Task Open(Func<Task<TirroVideoViewModelData>> find)
    {
        var opened = ++_opened;
        // Whoever comes from another page doesn't see the last video first.
        if (!ActiveAndEnabled)
            _shown.Value = new();
        TirroVideoViewModelData found;
        try
        {
            found = await find();
        }
        catch (Exception error)
        {
            Log.Warning($"[Video] There is nothing to show: {error.Message}");
            found = new() { Again = () => Open(find).LogErrors() };
        }

        if (opened == _opened)
            _shown.Value = found;
    }
}
