namespace Modules.Content.Music;

/// Puts music into another key.
public interface IMusicTranslator
{
    /// In half tones.
    int TranslatePitch(int pitch);

    string TranslateChord(string chord);
}

public interface IMusicTranslation
{
    /// By this many fifths.
    IMusicTranslator TranslatorForTranspose(int transpose);
}
