using Tirro.VideoLessons;
using static Gallery.Parts;

namespace Gallery;

/// <summary>The player of video lessons. A tap beside the controls hides and shows them.</summary>
public static class LessonScene
{
    public static SceneObject Build()
    {
        VideoFrame video = new();
        video.Object.Active = true;
        return new("Lesson")
        {
            new Canvas(), PageFrame.Background(), Text("Lesson", "Heading 2", 20, 24),
            new SceneObject("Place") { At(20, 90, 372, 210), video.Object }, new StartAction { OnStart = Begin },
        };

        void Begin()
        {
            VideoScene.Serve();
            video.Show(new("Ball", VideoScene.Address), playByDefault: false);
        }
    }
}
