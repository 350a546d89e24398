namespace Tirro.EarTraining;

/// <summary>Prepares the staff, the player and the listener for a tune. While the learner plays, the staff shows the
/// notes that were recognised.</summary>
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
        listener.PitchHeard.AddListener(ShowHeard);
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
