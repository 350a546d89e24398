using Modules.Audio.Tuner;
using Tirro.Model;
using Tirro.Tune;
using Tirro.UI;

namespace Tirro.Practice;

/// What decides how chords are shown: the instrument's tuning, and the learner's hands.
internal static class ChordLibrarySettings
{
    public static void Show() => SheetFrame.Show("Chord settings", static sheet =>
    [
        Sections.Caption("Your ukulele"),
        Rows.Card("Ukulele", Tuning(sheet), LeftHanded()),
    ]);

    /// The diagrams follow it everywhere.
    public static SceneObject LeftHanded()
    {
        var isLeftHanded = CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded();
        return Rows.Switch(
            "strumming-hand", "Left-handed", () => isLeftHanded.Value, isOn => isLeftHanded.Swap(_ => isOn));
    }

    private static SceneObject Tuning(Dismissible sheet)
    {
        var value = Rows.Value();
        return Rows.Leading("ukulele", "Tuning", Open, value).With(new TunePageCurrentTuning { Mesh = value });

        void Open()
        {
            sheet.Dismiss();
            RouterSingleton.PushUrl(TuningSettingsPage.Address);
        }
    }
}
