namespace Modules.Content.Music;

/// <summary>Puts music into another key.</summary>
public interface IMusicTranslator
{
    /// <summary>In half tones.</summary>
    int TranslatePitch(int pitch);

    string TranslateChord(string chord);
}

public interface IMusicTranslation
{
    /// <summary>By this many fifths.</summary>
    IMusicTranslator TranslatorForTranspose(int transpose);
}
