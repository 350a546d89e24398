namespace Modules.Content.Music;

/// <summary>Transposes music.</summary>
public interface IMusicTranslator
{
    /// <summary>Transposes a pitch, which is counted in semitones.</summary>
    int TranslatePitch(int pitch);

    string TranslateChord(string chord);
}

/// <summary>Creates translators for any transposition.</summary>
public interface IMusicTranslation
{
    /// <summary>Returns a translator that transposes by this number of fifths.</summary>
    IMusicTranslator TranslatorForTranspose(int transpose);
}
