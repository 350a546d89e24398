/*
 * Renders a unit's diploma in one of three states: locked, waiting to be claimed, or claimed.
 * Render works out the state from the diploma events and the unit's completion, and stores it with
 * the link in fields. Select reads those fields later, so each way out of Render has to set them.
 */
using Tirro.Levels;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

[GenerateJson("learn_diploma")]
internal sealed partial record DiplomaItem(
    string DiplomaId = "", string Unit = "", int UnitNumber = 0, string TuningType = "", string Link = "") : PathItem;

/// <summary>The card for a unit's diploma, locked until all of the unit's modules are completed.</summary>
public sealed class DiplomaCardRenderer : PathCardRenderer
{
    public const float Height = 104;

    private string _link = "";
    private bool _isLocked;
    private bool _isClaimed;

    private DiplomaCardRenderer() : base(44) { }

    public static SceneObject Build() => new DiplomaCardRenderer().Build("LearnCard_Diploma", Height);

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        DiplomaItem item = new(json);
        ApplyOffset(item, context, overhang: Overhang);
        var id = item.DiplomaId;
        if (ProgressionManager.Instance?.GetDiplomaConfig(id) is not { } diploma)
        {
            Log.Error($"Diploma config missing for config {id} check that it exists in progression manager diploma "
                + "config.");
            // Clears what an earlier item may have left, so that Select opens nothing for this
            // card.
            _link = "";
            _isLocked = true;
            SetContent(Parts.Text(id + " config missing!", "Title 2", Anchored.Inside(16, 0, 16, 0),
                vertical: VerticalAlignment.Middle));
            return;
        }

        _link = item.Link;
        _isClaimed = Progression.GetDiplomaWithId(
            Progression.ProgressionData.Value.DiplomasEvents.Values, diploma.Id) is not null;
        // A claimed diploma stays open whatever the unit's completion says now. Without an
        // ActivityDataManager the comparison is null != true, so an unclaimed one is locked.
        _isLocked = !_isClaimed && ActivityDataManager.Instance?.GetUnitCompleted(
            item.UnitNumber, item.TuningType) != true;
        SetContent(
            _isLocked
                ? new SceneObject("Locked")
                {
                    Anchored.Left(16, 68, 68),
                    new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("grey/200") },
                    Parts.Icon("lock", Anchored.Middle(26, 26), "grey/600"),
                }
                : Pictures.Medal(Anchored.Left(16, 68, 68), diploma.Icon, diploma.ForegroundGradientKey),
            Cards.TitleAndText(
                98, 6, Parts.Label(_isLocked ? diploma.Name + " diploma" : diploma.Name + " Complete!", "Title 2",
                    _isLocked ? "text-secondary" : null),
                Parts.Label(_isLocked ? "Complete the unit to claim!"
                    : _isClaimed ? "Look at your diploma" : "Your diploma is waiting", "Caption 1")));
        ShowSoftLockAnimation(_link, _isLocked);
        // Claimed passes true, false, false; waiting passes false, false, true, which marks it as
        // the next step; locked passes false throughout.
        LearnAnimation(_isClaimed, isNew: false, !_isLocked && !_isClaimed);
    }

    /// <summary>
    /// A locked card ignores the tap.
    /// </summary>
    public override void Select()
    {
        // The parameter says that the diploma was claimed, so that its page skips the checklist.
        if (!_isLocked)
            RouterSingleton.PushUrl(_isClaimed ? _link + "?claim=true" : _link);
    }
}
