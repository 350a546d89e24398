using Modules.Init;
using Orvo.Core.User;

namespace Tirro.Shell;

/// <summary>Reorders the items of a page differently every day. Days are counted from the installation, which is day
/// 1.</summary>
public static class ShuffleContent
{
    private static int Today => ServiceManager.GetInstance<UsageModel>() is { } usage
        ? (Stage.Running.Clock.LocalNow.Date - usage.InstallDate.ToLocalTime().Date).Days + 1 : 1;

    /// <summary>Rotates all items but the first <paramref name="skipItems"/> by one place a day. A round takes as many
    /// days as there are items in all, so on some days nothing moves.</summary>
    public static JsonNode RotateByDay(JsonNode content, int skipItems = 0, int? day = null)
    {
        var (head, tail) = Split(content, skipItems);
        var offset = content.Count > 0 ? (day ?? Today) % content.Count : 0;
        return head.Concat(tail.Skip(offset)).Concat(tail.Take(offset)).ToJsonArray();
    }

    /// <summary>Shuffles all items but the first <paramref name="skipItems"/>, the same way for the whole
    /// day.</summary>
    public static JsonNode RandomizeByDay(JsonNode content, int skipItems = 0, int? day = null)
    {
        var (head, tail) = Split(content, skipItems);
        var random = DailyRandom.Create(day ?? Today);
        return head.Concat(tail.Select(item => (Item: item, Draw: random.Next())).OrderBy(static drawn => drawn.Draw)
            .Select(static drawn => drawn.Item)).ToJsonArray();
    }

    private static (JsonNode[] Head, JsonNode[] Tail) Split(JsonNode content, int skipped)
    {
        JsonNode[] all = [.. content.Items];
        skipped = Math.Clamp(skipped, 0, all.Length);
        return (all[..skipped], all[skipped..]);
    }
}
