using Modules.Audio;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>The popup in which a full chest shakes, springs open, and its reward rises.</summary>
internal sealed class ChestPopup : Behaviour
{
    public const string ContinueAnswer = "continue";

    /// <summary>The time in the animation at which the closed chest begins to shake, in seconds.</summary>
    private const float ShakeTime = 0.4f;

    /// <summary>The time at which the chest opens, in seconds.</summary>
    private const float OpenTime = 1.2f;

    /// <summary>The time at which the open chest begins to pulse, in seconds.</summary>
    private const float PulseTime = 2.45f;

    /// <summary>The distance by which the reward rises out of the chest.</summary>
    private const float MoveDistance = 100;

    private readonly Dismissible _dismissible = new();
    private readonly SceneObject _closedChest;
    private readonly SceneObject _openChest;
    private readonly ChestReward _reward;
    private Sequence? _openingAnimation;
    private bool _isOpen;

    private ChestPopup(DailyChallengeObjective objective)
    {
        _closedChest = DailyChallengeTemplateConfig.GetChestSpriteForTier(objective.Tier, false, CreateChestRect());
        _openChest = DailyChallengeTemplateConfig.GetChestSpriteForTier(objective.Tier, true, CreateChestRect());
        _openChest.Active = false;
        _reward = new(objective);
    }

    /// <param name="remaining">The number of today's chests that are still closed after this one.</param>
    public static SceneObject Build(DailyChallengeObjective objective, int remaining)
    {
        ChestPopup chestPopup = new(objective);
        var popup = PopupFrame.Build("Open chest", null,
            new SceneObject("Space") { new LayoutElement { Preferred = new(-1, 403) } },
            new SceneObject("Words")
            {
                new VerticalGroup { Spacing = 4, Padding = new(0, 0, 0, 12), ForceExpand = (true, false) },
                // The tick says that this was done. Otherwise, it would read like the next task.
                new SceneObject("Title")
                {
                    new HorizontalGroup { Spacing = 10, Alignment = new(0.5f, 0.5f) },
                    DailyChallengeCard.BuildCheckMark(new())
                        .With(new LayoutElement { Min = new(22), Preferred = new(22) }),
                    new SceneObject("Text") { Parts.Label(objective.Title, "Heading 3", "white/default") },
                },
                new SceneObject("Left")
                {
                    Parts.Label(ClaimsRemainingText(remaining), "Body 1", "blue/200", HorizontalAlignment.Center),
                },
            },
            PopupFrame.AnswerButtons(["Continue"], _ => chestPopup.OnClaimContinuePressed()));
        popup.Get<RoundedImage>()?.Gradient = Theme.Gradient("night");
        SceneObject treasure = new("Treasure")
        {
            RectNode.Fill(), new LayoutElement { Ignored = true }, new Mask { Radius = 28 }, chestPopup._reward.Rays,
            Parts.Text(
                $"{objective.Tier} chest", "Title 1", Anchored.Top(30, 34), "white/default",
                HorizontalAlignment.Center),
            chestPopup._closedChest, chestPopup._openChest, chestPopup._reward.Ball,
            CompletionPopupStars.Build(
                (-106, -150, 26), (112, -124, 20), (124, -236, 27), (-121, -262, 16), (-68, -108, 15)),
        };
        popup.Add(treasure);
        treasure.MoveToBack();
        return popup.With(chestPopup._dismissible).With(chestPopup);
    }

    protected override void StartStep() => PlayClaimAnimation();

    private void PlayClaimAnimation()
    {
        var closed = _closedChest.Rect;
        var open = _openChest.Rect;
        _openingAnimation = new(this);
        _openingAnimation.Insert(ShakeTime, closed.ShakeRotation(15, 0.8f, 15))
            .Join(closed.PunchScale(new(0.2f), 0.8f, 8, 0.5f)).CallAt(OpenTime, Open)
            .Insert(OpenTime, open.PunchScale(new(0.3f), 0.4f, 6, 0.8f))
            .CallAt(PulseTime,
                () => open.TweenScale(1.05f, 0.8f).Ease(Ease.InOutSine)
                    .Repeat(AnimationExtensions.MaxPulses, LoopKind.BackAndForth))
            .Play();
    }

    private static string ClaimsRemainingText(int remaining) =>
        remaining > 0 ? $"{remaining} more {(remaining == 1 ? "chest" : "chests")} to go!" : "Come back tomorrow!";

    private static RectNode CreateChestRect() =>
        new() { Anchor = new(0.5f, 1), Position = new(0, -352), SizeDelta = new(168) };

    /// <summary>The first press skips the animation, the next one closes the popup.</summary>
    private void OnClaimContinuePressed()
    {
        if (_isOpen)
            _dismissible.Dismiss(ContinueAnswer);
        else
            _openingAnimation?.Complete();
    }

    private void Open()
    {
        _isOpen = true;
        _closedChest.Active = false;
        _openChest.Active = true;
        BubblesTweenEffect.ShowAt(_openChest, _reward.RaysColour, 1.5f);
        _reward.AnimateBallGlareAndNumbers(MoveDistance);
        SoundManager.Instance?.PlaySound("UkeFanfare_PitchUp");
    }
}
