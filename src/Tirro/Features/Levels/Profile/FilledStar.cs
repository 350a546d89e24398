using Tirro.Model;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The star that flies from a category's card to the total when the learner claims it.</summary>
internal static class FilledStar
{
    private const float Size = 30;

    public static SceneObject Setup(ProgressionCategory category) => Parts.Icon("star-filled",
        Anchored.Middle(Size, Size), ProgressionUIConfig.All.First(config => config.Category == category).BarColorId)
        .With(new LayoutElement { Ignored = true });
}
