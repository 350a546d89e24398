using Orvo.Core.Persistence;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>A dot on the card that leads to new songs. It disappears for good when the learner has opened their
/// page.</summary>
public sealed class NewSongsBadge : LifecycleBehaviour
{
    private const string NewSongsPage = "play_new.json";

    private readonly ApplicationPersistentValue<bool> _isSeen = new("isNewSongsPageSeen", false);

    private NewSongsBadge() { }

    public static SceneObject Build(RectNode rect)
    {
        NewSongsBadge badge = new();
        var dot = NewDot.Build(rect);
        dot.Active = !badge._isSeen.Value;
        return dot.With(badge);
    }

    /// <summary>Called with the URL of each page that is shown.</summary>
    public void OnRenderedUrl(string url)
    {
        if (!url.Contains(NewSongsPage))
            return;
        Object.Active = false;
        _isSeen.Value = true;
    }

    protected override void StartStep() => SubscribeUntilDestroy(
        CoreModelLocator.CoreModel.CursorContentVisits().CursorRenderedUrl(), OnRenderedUrl);
}
