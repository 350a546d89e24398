namespace Tirro.Model;

/// <summary>The selection of chords that the chord library offers.</summary>
public enum ChordLibraryDropdownType
{
    Type,
    Beginner,
    Favorites,

    /// <summary>Shown like <see cref="Favorites"/>. Nothing sets it today.</summary>
    FavoritesDisabled,
}
