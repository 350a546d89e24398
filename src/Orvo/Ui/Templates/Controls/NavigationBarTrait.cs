namespace Orvo.UI.Visual;

/// <summary>A view that has a title bar of its own.</summary>
public interface NavigationBarTrait
{
    NavigationBar? NavigationBar { get; }
}

internal static class NavigationBarTraitExtension
{
    /// <summary>Shows the title and the icons of a view on its bar, if it has one.</summary>
    public static void ShowOnBar(this View view, bool animated)
    {
        if (view is not NavigationBarTrait { NavigationBar: { } bar })
            return;
        if (view.NavigationConfiguration is { } configuration)
            bar.DisplayViewConfig(configuration, animated);
        else
            bar.UpdateContent(null);
    }
}
