namespace Tirro.EarTraining;

/// <summary>Connects the listener to the staff, which shows the notes of a tune and those that are heard.</summary>
internal sealed class MelodyInstaller
{
    private readonly MelodySheetDisplay _sheetDisplay;
    private readonly MelodyListener _listener;
    private readonly MelodyPlayer _player;

    public MelodyInstaller(MelodySheetDisplay sheet, MelodyListener listener, MelodyPlayer player)
    {
        _sheetDisplay = sheet;
        _listener = listener;
        _player = player;
        listener.Heard.AddListener(ShowHeard);
    }

    public void Install(int[] melody)
    {
        _sheetDisplay.SetValue(new(melody, 0, default));
        _player.SetMelody(melody);
        _listener.StartListening(melody);
    }

    private void ShowHeard(int note, DetectedPitch heard) => _sheetDisplay.Swap(
        sheet => sheet is null ? null : sheet with { CurrentNote = note, DetectedPitch = heard });
}
