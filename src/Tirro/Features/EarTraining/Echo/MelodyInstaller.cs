namespace Tirro.EarTraining;

/// <summary>Has a tune played back: the staff shows its notes, and what the ear hears of them.</summary>
internal sealed class MelodyInstaller
{
    private readonly MelodySheetDisplay _sheet;
    private readonly EchoEar _ear;
    private readonly MelodyPlayer _player;

    public MelodyInstaller(MelodySheetDisplay sheet, EchoEar ear, MelodyPlayer player)
    {
        (_sheet, _ear, _player) = (sheet, ear, player);
        ear.Heard.AddListener(ShowHeard);
    }

    public void Install(int[] melody)
    {
        _sheet.SetValue(new(melody, 0, default));
        _player.SetMelody(melody);
        _ear.Listen(melody);
    }

    private void ShowHeard(int note, DetectedPitch heard) => _sheet.Swap(
        sheet => sheet is null ? null : sheet with { CurrentNote = note, DetectedPitch = heard });
}
