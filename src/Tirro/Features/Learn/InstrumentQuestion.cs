/*
 * Builds a popup with two options and applies the choice to the instrument. The toggles report to
 * the tab group, whose active index goes to the selection component for the marks and the Continue
 * button, and is read again by Answer. The options, toggles and marks share one index, so they
 * have to stay in the same order.
 */
using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>Asks in a popup which instrument the learner plays, since there are other lessons for the
/// baritone.</summary>
internal static class InstrumentQuestion
{
    private const float OptionHeight = 64;

    /// <summary>
    /// The position carries meaning: Answer takes index 1 for the baritone, and passes Type of the
    /// active entry to the setter.
    /// </summary>
    private static readonly (string Type, string Title, string Colour)[] Options =
        [("ukulele", "Soprano, concert or tenor", "icon-primary"), ("ukulelebaritone", "Baritone", "icon-unit3-4")];

    private static bool IsBaritone =>
        CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning == TuningType.Baritone;

    public static void Open() => TirroLogic.Popup(Build);

    private static SceneObject Build()
    {
        PopupResolver resolver = new();
        InstrumentTypeSetter setter = new();
        // The marks and toggles are put into arrays because the components and the options must
        // hold the same objects. A lazy query would build new ones at each enumeration.
        SceneObject[] selectionMarks = [.. Options.Select(static _ => BuildMark())];
        Toggle[] toggles = [.. Options.Select(static _ => new Toggle())];
        TunerSettingsTabGroup tabs = new() { ToggleButtons = toggles };
        var (continueButton, disabledButton) = (
            Buttons.Primary("Continue", Answer), Buttons.Primary("Choose one", static () => { }));
        // This button has no action of its own. It only stands in for Continue, as the inactive
        // one of the pair.
        disabledButton.GetOrAdd<SimpleButton>().Disabled = true;
        // The popup looks the same in both orientations, so both have the same buttons.
        StrumStartSelection selection = new()
        {
            SelectButtons = selectionMarks,
            SelectButtonsLandscape = selectionMarks, ContinueButton = continueButton.GetOrAdd<SimpleButton>(),
            ContinueButtonLandscape = continueButton.GetOrAdd<SimpleButton>(),
            ContinueButtonInactive = disabledButton.GetOrAdd<SimpleButton>(),
            ContinueButtonLandscapeInactive = disabledButton.GetOrAdd<SimpleButton>(),
        };
        tabs.OnValueChanged.AddListener(selection.SelectButton);
        return PopupFrame.Build("Instrument", PopupFrame.Medal("ukulele", "diploma-baritone"),
            PopupFrame.TitleAndText("Which ukulele do you play?", "Your lessons, the chords and the tuner follow it."),
            new SceneObject("Options")
            {
                new VerticalGroup { Spacing = 10, ForceExpand = (true, false) },
            }.With(Options.Select(
                (option, i) => BuildOption(option.Title, option.Colour, toggles[i], selectionMarks[i]))),
            continueButton, disabledButton).With(resolver).With(setter).With(tabs).With(selection);

        // A tuning that fits the answer stays, such as low G for a soprano.
        void Answer()
        {
            // With low G, index 0 gives false == false, so the popup just closes. Index 1 gives
            // false == true, which is false, so "ukulelebaritone" is set.
            if (IsBaritone == (tabs.ActiveIndex == 1))
                resolver.Dismiss("");
            else
                setter.SetUkulele(Options[tabs.ActiveIndex].Type);
        }
    }

    private static SceneObject BuildOption(string title, string colour, Toggle toggle, SceneObject mark) => new(title)
    {
        new LayoutElement { Preferred = new(-1, OptionHeight) }, new Touchable(), toggle,
        new RoundedImage { Radius = 16, Border = 1.5f, BorderColour = Theme.Colour("border-default") },
        new FocusRing { Radius = 16 }, new HoverShade { Radius = 16 }, mark,
        Parts.Icon("ukulele", Anchored.Left(16, 32, 32), colour),
        Parts.Text(title, "Title 2", Anchored.Inside(62, 0, 12, 0), vertical: VerticalAlignment.Middle),
    };

    /// <summary>
    /// The mark fills the whole option, so it lets hits through. Otherwise it could take the
    /// touches meant for the option.
    /// </summary>
    private static SceneObject BuildMark() => new("Chosen")
    {
        RectNode.Fill(), new RoundedImage
        {
            Radius = 16, Colour = Theme.Colour("blue/50"), Border = 2, BorderColour = Theme.Colour("border-selected"),
            IsHitTestVisible = false,
        },
    };
}
