using Modules.Content.Music;
using Modules.Init;
using Orvo.Music.Strum;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.VideoLessons;

namespace Tirro.Practice;

/// <summary>The view of a strumming page, which reads the pattern, its tempo and its chords from the URL.</summary>
public sealed class StrumPageView : StrumPageViewLink.SceneView, IPageOpened
{
    private readonly Observable<StrumPageModel> _pageModel = new(new(new(), null, null));

    /// <summary>Whether the page shows the pattern of a song.</summary>
    public bool NeedsSongs { get; init; }

    /// <summary>The URL of the page, and the services that it needs, which are null until they have loaded.</summary>
    public sealed record StrumPageModel(Url Url, IMusicContentService? ContentService, IStrummingProvider? PatternPool);

    public override IMutableObservable<StrummingViewModel> CreateViewModel() =>
        _pageModel.CursorGetSet(ModelToViewModel, static (model, _) => model);

    public void Opened(Url url) => LoadUrl(url);

    public void LoadUrl(Url url) => _pageModel.Value = _pageModel.Value with { Url = url };

    /// <summary>Finds the pattern, its tempo and its chords by the page's URL. Returns an empty model until the
    /// services have loaded.</summary>
    public static StrummingViewModel ModelToViewModel(StrumPageModel model)
    {
        var (url, songs, patterns) = model;
        var path = (url.Path ?? "").TrimEnd('/');
        if (patterns is null)
            return new();
        if (path.Length == 0 && !url.QueryContains("id")
            && url.GetQueryParameters().Any(static parameter => !RouterSingleton.IsLinkOption(parameter.Name)))
        {
            Log.Error($"[StrumPage] Unknown Url type {url}");
        }

        return url.QueryContains("id") && path.Length == 0
            ? ReadSong(url.GetQueryFirstParameter("id"), songs, patterns) : ReadPractice(url, path, patterns);
    }

    protected override void StartStep()
    {
        base.StartStep();
        LoadServices().LogErrors();
    }

    private static StrummingViewModel ReadPractice(Url url, string pattern, IStrummingProvider patterns)
    {
        var id = StrumTutorials.AddPrefix(pattern);
        ActivityUrl activity = new(url);
        var chords = (url.GetQueryFirstParameter("chord") ?? url.GetQueryFirstParameter("chords"))?.Split(',');
        var maximum = StrumTempoRange.Parse(url.GetQueryFirstParameter("tempo"));
        var tempo = StrumTempoRange.Of(
            maximum,
            StrumTempoRange.Parse(url.GetQueryFirstParameter("bpm")) ?? (maximum is null ? FindLessonTempo(id) : null));
        return new(
            null, new SongAttributes { Tempo = tempo.Maximum, Strum = id, Chords = [.. chords ?? ["C"]] }, patterns, id,
            activity.IsLesson || activity.IsPracticeTask || url.QueryContains("lesson"),
            StrumTutorials.FindLesson(id)["vimeo_id"].AsText, tempo.Initial, StrumViewMode.Practice, chords);
    }

    private static StrummingViewModel ReadSong(string? id, IMusicContentService? songs, IStrummingProvider patterns)
    {
        if (songs is null)
            return new();
        if (songs.SongCatalog?.Songs.FirstOrDefault(candidate => candidate.Id == id) is not { } song)
            return new StrummingViewModel() with { ViewMode = StrumViewMode.Karaoke };
        var attributes = songs.MusicAttributesForSong(song);
        var strum = attributes.Strum ?? "";
        return new(
            id, attributes, patterns, strum, false, StrumTutorials.FindLesson(strum)["vimeo_id"].AsText,
            StrumTempoRange.Of(attributes.Tempo, FindLessonTempo(strum) ?? 80).Initial, StrumViewMode.Karaoke, null);
    }

    /// <summary>Finds the tempo in which the lessons teach the pattern.</summary>
    private static float? FindLessonTempo(string strumId)
    {
        var lessonUrl = StrumTutorials.FindLesson(strumId)["link"].AsText;
        return StrumTempoRange.Parse(Url.Parse(lessonUrl).GetQueryFirstParameter("bpm"));
    }

    private async Task LoadServices()
    {
        var patterns = await ServiceManager.DependOn<IStrummingProvider>(typeof(StrumPageView));
        // The lessons contain the links to the tutorials. WhenAny also continues if they can't be loaded.
        if (ActivityDataManager.Instance is { } path)
            await Task.WhenAny(path.DataLoaded);
        _pageModel.Value = _pageModel.Value with { PatternPool = patterns };
        if (!NeedsSongs)
            return;
        var songs = await ServiceManager.DependOn<IMusicContentService>(typeof(StrumPageView));
        _pageModel.Value = _pageModel.Value with { ContentService = songs };
    }
}
