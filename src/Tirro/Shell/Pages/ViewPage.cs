namespace Tirro.Shell;

/// <summary>Builds a page with a single view. The view stays, and its content is built again each time that it is
/// shown.</summary>
internal static class ViewPage
{
    /// <param name="name">The name of the page's object.</param>
    /// <param name="buildView">Builds the view. Its argument is the page, on which the content is placed.</param>
    public static SceneObject Build(string name, Func<SceneObject, Component> buildView)
    {
        SceneObject page = new(name) { RectNode.Fill() };
        page.Add(buildView(page));
        return page;
    }
}
