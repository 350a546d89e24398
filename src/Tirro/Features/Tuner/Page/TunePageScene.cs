/*
 * Builds the tuner page from a view with its scene data and a container whose factory creates the
 * content and subscribes the analytics to it.
 */
using Tirro.Shell;

namespace Tirro.Tuner;

/// <summary>Builds the page of the tuner.</summary>
internal static class TunePageScene
{
    public static SceneObject Build(TunePageStaticData data) => ViewPage.Build("Tuner", page => new TunePageView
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
