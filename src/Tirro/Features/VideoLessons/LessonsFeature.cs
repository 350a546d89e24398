using Modules.Init;
using Tirro.Shell;

namespace Tirro.Practice;

/// <summary>What is taught by videos.</summary>
internal static class LessonsFeature
{
    public static Feature Of(Configuration configuration) =>
        new() { Pages = VideoLessonPage.Entries(configuration.Content.ContentAssets) };
}
