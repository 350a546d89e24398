using Orvo.UI.Visual;

namespace Tirro.VideoLessons;

/// <summary>The switch with which learners prefer songs with extended chords, such as "C7". The choice is stored as
/// text.</summary>
public sealed class PreferExtendedChords : ViewModelComponent<string?>
{
    public required ToggleButton Toggle { get; init; }

    public static bool IsPreferred(string? stored) => stored == bool.TrueString;

    public void SetExtendedChordPreference(bool prefer) => SetValue($"{prefer}");

    protected override void ModelDidUpdate(string? newValue)
    {
        Toggle.SetStateWithoutInvoke(IsPreferred(newValue), animated: true);
        base.ModelDidUpdate(newValue);
    }
}
