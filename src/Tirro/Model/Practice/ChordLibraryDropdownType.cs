namespace Tirro.Model;

/// <summary>The selection of chords that the chord library offers: those of one root, by type; those for beginners; or
/// the learner's favourites.</summary>
public enum ChordLibraryDropdownType
{
    Type,
    Beginner,
    Favorites,

    /// <summary>Replaces <see cref="Favorites"/> while the learner has none.</summary>
    FavoritesDisabled,
}
