using Modules.Init;
using Tirro.Shell;

namespace Tirro.Learning;

/// <summary>The lessons in their order: the whole path, and the page of each module.</summary>
internal static class PathFeature
{
    public static Feature Of(Configuration configuration) =>
        new PageEntry("learn", "Learn", () => LearnPage.Build(configuration.Content.ContentAssets)) { Icon = "learn" };
}
