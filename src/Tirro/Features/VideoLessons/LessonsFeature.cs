/*
 * Builds the feature, taking its pages from VideoLessonPage.Entries with the configuration's
 * content assets.
 */
using Modules.Init;
using Tirro.Shell;

namespace Tirro.VideoLessons;

/// <summary>The pages with video lessons.</summary>
internal static class LessonsFeature
{
    public static Feature Create(Configuration configuration) =>
        new() { Pages = VideoLessonPage.Entries(configuration.Content.ContentAssets) };
}
