/*
 * Builds the popup for a chest and plays its opening. Build makes a closed and an open chest in
 * the same place, hides the open one and adds the component that holds both to the popup. When
 * that component starts, its routine shakes the closed chest, swaps the two and lets the reward
 * grow. The routine runs by itself, while the button dismisses the popup with a fixed result.
 */
using Modules.Audio;
using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

/// Opens a full chest.
internal sealed class ChestPopup : Behaviour
{
    /// <summary>
    /// The result with which the popup is dismissed. It differs in case from the button's text, so
    /// compare with this constant.
    /// </summary>
    public const string Continue = "continue";

    private const float ChestWidth = 150;

    private readonly SceneObject _closed, _open;
    /// <summary>
    /// Kept in a field because Build places it in the tree and Open scales it later.
    /// </summary>
    private readonly RectNode _reward = Place.Top(124, 84);

    private ChestPopup(ChallengeTier tier) =>
        (_closed, _open) = (Chest.Build(ChestPlace(), tier, isOpen: false), Chest.Build(ChestPlace(), tier, isOpen: true));

    /// <param name="left">How many chests the day still has.</param>
    public static SceneObject Build(DailyChallengeObjective objective, int left)
    {
        ChestPopup opening = new(objective.Tier);
        opening._open.Active = false;
        // Created before the frame, because the button's handler captures it; it joins the popup
        // further down.
        Dismissible end = new();
        var popup = PopupFrame.Build("Open chest", null,
            new SceneObject("Room") { new LayoutElement { Preferred = new(-1, 350) } },
            new SceneObject("Title") { Parts.Label(objective.Title, "Title 1", "white/default", HorizontalAlignment.Center) },
            new SceneObject("Left")
            {
                Parts.Label(left > 0 ? $"{left} more {(left == 1 ? "chest" : "chests")} to go!" : "Come back tomorrow!",
                    "Body 1", "blue/200", HorizontalAlignment.Center),
            },
            PopupFrame.Answers(["Continue"], _ => end.Dismiss(Continue)));
        popup.Get<RoundedImage>()?.Gradient = Looks.Gradient("night");
        return popup.With(end).With(opening).With(new SceneObject("Treasure")
        {
            Place.Top(370), new LayoutElement { Ignored = true },
            new SceneObject("Ornament")
            {
                RectNode.Fill(), new Mask(), new SceneObject("Middle") { Place.Middle(0, 0) }.With(Parts.Waves(60, 1.2f, 3, 0.1f)),
            },
            Parts.Text($"{objective.Tier} chest", "Heading 3", Place.Top(30, 32), "white/default", HorizontalAlignment.Center),
            new SceneObject("Reward")
            {
                opening._reward,
                new SceneObject("Ball")
                {
                    Place.Middle(124, 124),
                    new RoundedImage { Radius = Radii.Capsule, Gradient = Looks.Gradient("action gradient") },
                    Parts.Text($"+{objective.rewardAmount}", "Display", Place.Top(52, 26), "white/default",
                        HorizontalAlignment.Center),
                    Parts.Text("XP", "Overline", Place.Top(18, 80), "white/default", HorizontalAlignment.Center),
                },
            },
            opening._closed, opening._open,
        }, CompletionPopupStars.Build((-106, -150, 22), (112, -124, 16), (124, -236, 24), (-120, -262, 14)));
    }

    protected override void StartStep() => StartRoutine(Open());

    /// <summary>
    /// Returns a new node on each call, as each chest needs its own. Equal values make the swap
    /// happen on the spot.
    /// </summary>
    private static RectNode ChestPlace() =>
        new() { Anchor = new(0.5f, 1), Position = new(0, -290), SizeDelta = new(ChestWidth, 132) };

    private IEnumerator<Wait> Open()
    {
        // Hidden by its scale and not by its active state, so that the tween below can grow it
        // from 0 to 1.
        _reward.Scale = Vector2.Zero;
        // The shake lasts as long as the wait after it. Change both together, or the chest opens
        // too early or too late.
        _closed.Rect.ShakeRotation(12, 0.6f);
        yield return Wait.Seconds(0.6f);
        (_closed.Active, _open.Active) = (false, true);
        _open.Rect.PunchScale(new(0.2f), 0.4f);
        _reward.TweenScale(1, 0.5f).Ease(Ease.OutBack);
        SoundManager.Instance?.PlaySound("UkeFanfare_PitchUp");
    }
}
