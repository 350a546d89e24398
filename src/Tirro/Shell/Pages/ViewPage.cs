namespace Tirro.Shell;

/// <summary>A page of one view, which stays; what is on it is made anew each time that it is shown.</summary>
internal static class ViewPage
{
    /// <param name="name">Of its object.</param>
    /// <param name="view">Gets the page, for its content to stand on.</param>
    public static SceneObject Of(string name, Func<SceneObject, Component> view)
    {
        SceneObject page = new(name) { RectNode.Fill() };
        page.Add(view(page));
        return page;
    }
}
