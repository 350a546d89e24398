using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A card with the learner's progress in one chord over the last weeks.</summary>
internal static class ChordResultCardWeekly
{
    private const float Height = 109;

    /// <summary>A smaller change of the share from one week to the next counts as none.</summary>
    private const float MinNoticeableChange = 0.05f;

    /// <summary>From this share of heard chords on, the learner is called on form.</summary>
    private const float MinShareOnForm = 0.9f;

    public static SceneObject Build(ChordResultDetail detail)
    {
        float[] shares = [.. detail.Weeks.OfType<float>()];
        var trendRect = shares.Length > 0 ? Anchored.TopLeft(80, 56, 90, 20) : Anchored.Left(80, 90, 20);
        return new SceneObject(detail.Name)
        {
            new LayoutElement { Preferred = new(-1, Height) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            ChordBalls.Build(Anchored.Left(14, 52, 52), detail.Name),
            Parts.Text(DescribeTrend(shares), "Caption 1", trendRect),
            SongResultStatRenderer.Build(detail),
        }.With(shares is [.., var last]
            ? [Parts.Text($"{last:0%}", "Heading 3", Anchored.TopLeft(80, 28, 90, 26))] : []);
    }

    /// <summary>Describes in a word how the last week compares with the ones before.</summary>
    /// <param name="shares">For each week the share of the times that the chord was heard, from 0 to 1.</param>
    public static string DescribeTrend(IReadOnlyList<float> shares) => shares switch
    {
        _ when shares.All(static share => share == 0) => "Not heard yet",
        [.., >= MinShareOnForm] => "On form",
        [_] => "A start",
        [.., var before, var last] when last > before + MinNoticeableChange =>
            last >= shares.Max() ? "Best week" : "Climbing",
        [.., var before, var last] when last < before - MinNoticeableChange => "Needs a visit",
        _ => "Steady",
    };
}
