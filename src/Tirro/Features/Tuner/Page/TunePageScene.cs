namespace Tirro.Tune;

/// <summary>The tune page, from when it is opened to when it is left.</summary>
internal static class TunePageScene
{
    public static SceneObject Build(TunePageStaticData data)
    {
        SceneObject page = new("Tuner") { RectNode.Fill() };
        page.Add(new TunePageView
        {
            SceneData = data,
            ViewContainer = new()
            {
                Content = static () =>
                {
                    TunePageViewContent content = new();
                    TunerAnalytics.Follow(content);
                    return content.Object;
                },
                ContentParent = page,
                VisibilityMode = VisibilityAndActiveStatus.ShowWhenEnabled,
            },
        });
        return page;
    }
}
