using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>What the page with a song's results shows: the song's id, and the learner's songs and history.</summary>
public sealed record ResultScreenViewModelData(string SongId, MySongData Data, ChordHistoryData ChordHistoryData);

/// <summary>The events of the page with a song's results.</summary>
public sealed class ResultScreenSceneData
{
    public SceneEvent OnClose { get; init; } = new();

    /// <summary>Raised with the song's chords and its id.</summary>
    public SceneEvent<string, string> OnResultScreenChordEvent { get; init; } = new();
}

/// <summary>Provides the base classes for the two parts of the page with a song's results: the view, which reads the
/// results, and the content, which shows them.</summary>
public abstract class ResultScreenLink : ReactiveLink<ResultScreenViewModelData, ResultScreenSceneData>;

/// <summary>Shows the results of the song in the page's URL.</summary>
internal sealed class ResultScreenView : ResultScreenLink.SceneView, IPageOpened
{
    private readonly Observable<ResultScreenViewModelData> _model = new(Read(""));

    public static PageEntry Entry { get; } = new("karaoke/results", "Your results", Build);

    public static string UrlOf(string songId) => $"karaoke/{songId}/results/";

    public override IMutableObservable<ResultScreenViewModelData> CreateViewModel() => _model;

    public void Opened(Url url) => _model.Value = Read(url.GetQueryFirstParameter("id") ?? "");

    /// <summary>Reads the results again, since more may have been played.</summary>
    protected override void EnableStep()
    {
        _model.Value = Read(_model.Value.SongId);
        base.EnableStep();
    }

    private static ResultScreenViewModelData Read(string songId)
    {
        var learner = CoreModelLocator.CoreModel.Value;
        return new(songId, learner.MySongs, learner.ChordHistory);
    }

    private static SceneObject Build() => ViewPage.Build("Results", static page => new ResultScreenView
    {
        SceneData = new()
        {
            OnClose = { RouterSingleton.GoBack },
            OnResultScreenChordEvent = { ResultScreenAnalytics.OnResultScreenChordEvent },
        },
        ViewContainer = new(page, static () => new ResultScreenViewContent().Object),
    });
}
