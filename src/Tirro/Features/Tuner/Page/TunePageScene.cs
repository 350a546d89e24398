using Tirro.Shell;

namespace Tirro.Tune;

/// <summary>The tune page, from when it is opened to when it is left.</summary>
internal static class TunePageScene
{
    public static SceneObject Build(TunePageStaticData data) => ViewPage.Of("Tuner", page => new TunePageView
    {
        SceneData = data,
        ViewContainer = new(page, static () =>
        {
            TunePageViewContent content = new();
            TunerAnalytics.Subscribe(content);
            return content.Object;
        }),
    });
}
