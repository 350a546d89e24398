using Tirro.Learning;
using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>A star on its way from the category that earned it to all the others.</summary>
internal static class FilledStar
{
    private const float Size = 30;

    public static void Fly(ProfileProgressCategoryDisplay from, RectNode to)
    {
        var colour = ProgressionUIConfig.All.First(look => look.Category == from.Category).BarColorId;
        var star = Parts.Icon("star-filled", Place.Middle(Size, Size), colour);
        // Above all cards of the page.
        var page = to.Object.Parent?.Parent;
        if (page is null)
            return;
        star.Add(new LayoutElement { Ignored = true });
        page.Add(star);
        star.Rect.WorldPosition = from.Badge.WorldMiddle;
        var place = star.Rect;
        new Sequence(star).Append(place.TweenScale(1.2f, 0.3f)).Append(place.TweenScale(0.4f, 0.4f))
            .Join(place.TweenWorldPosition(to.WorldMiddle, 0.4f).Ease(Ease.InOutSine)).Completed(star.Destroy).Play();
    }
}
