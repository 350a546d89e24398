namespace Tirro.Model;

public enum ChordLibraryDropdownType
{
    Type,
    Beginner,
    Favorites,
    FavoritesDisabled,
}
