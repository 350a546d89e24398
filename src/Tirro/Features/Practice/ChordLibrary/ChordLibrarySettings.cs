/*
 * Opens a sheet with a link to the tuning page and a switch that mirrors chord diagrams. The
 * switch reports taps to LeftHandedness.ToggleLeftHandedness, while a LeftHandedness attached to
 * its row writes the stored setting back to the switch and to the status text.
 */
using Orvo.UI.Visual;
using Tirro.Tuner;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The settings that change how chords are shown: the tuning, and the strumming hand.</summary>
internal static class ChordLibrarySettings
{
    public static void Show() => SheetFrame.Show("Chord settings", static sheet =>
    {
        // Starts empty; LeftHandedness fills it once it starts. It's created before the rows
        // because the switch needs it, though it's shown below them.
        var status = Parts.Label("", "Caption 1", "text-secondary", HorizontalAlignment.Center);
        return
        [
            Sections.Caption("Your ukulele"),
            Rows.Card("Ukulele", BuildTuningRow(sheet), BuildLeftHandedSwitch(status)),
            new SceneObject("Status") { status },
        ];
    });

    /// <summary>Builds the switch that mirrors all chord diagrams.</summary>
    public static SceneObject BuildLeftHandedSwitch(TextLabel? status = null)
    {
        var row = Rows.Switch("strumming-hand", "Left-handed", null, LeftHandedness.ToggleLeftHandedness);
        return row.With(new LeftHandedness
        {
            LeftHandednessToggle = row.GetBelow<ToggleButton>(withInactive: true)
                ?? throw new InvalidOperationException("The row has no switch."),
            LeftHandedStatusText = status,
        });
    }

    private static SceneObject BuildTuningRow(Dismissible sheet)
    {
        var value = Rows.Value();
        return Rows.Link("ukulele", "Tuning", Open, value).With(new TunePageCurrentTuning { Mesh = value });

        void Open()
        {
            // The sheet closes first, so that it doesn't stay open over the tuning page.
            sheet.Dismiss();
            RouterSingleton.PushUrl(TuningSettingsPage.PageUrl);
        }
    }
}
