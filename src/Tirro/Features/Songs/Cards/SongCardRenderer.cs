using Orvo.Core.Immutable;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The item of a song's card.</summary>
/// <param name="Subtitle">The artist.</param>
/// <param name="Lexical">The title by which songs are sorted.</param>
/// <param name="Pending">Whether the card is a placeholder while the catalogue loads.</param>
[GenerateJson("song", "song_reorder")]
internal sealed partial record SongItem(
    string Title = "", string Subtitle = "", string Link = "", string Genre = "", float Tempo = 0, string Lexical = "",
    bool Anchor = false, bool Pending = false, string? Image = null, bool ContentMissing = false,
    string? Collection = null, int Number = 0) : CardItem
{
    /// <summary>How often each chord occurs, by its name. The most frequent one is the first.</summary>
    public JsonNode Chords { get; init; } = JsonNode.Missing;

    public IReadOnlyList<string> Tags { get; init; } = [];

    public string[] ChordNames => [.. Chords.Members.Select(static chord => chord.Key)];
}

/// <summary>The actions that the card of a song requests from its page.</summary>
public enum SongCardActions
{
    ContextMenu,
}

/// <summary>The card of a song, with its picture, title, artist, chords and stars, and a heart for
/// favourites.</summary>
public sealed class SongCardRenderer : ContentItemRenderer
{
    public const float Height = 86;

    private const int MaxTags = 4;
    private const int MaxStars = 3;
    private const string NewTag = "new";

    /// <summary>The minimum font size of a title in a narrow column.</summary>
    private const float MinTitleSize = 15;

    private readonly Toggle _favourite = new();
    private readonly Icon _heart = new();
    private (string Item, bool IsNew, int Stars) _renderedState;
    private string _link = "";
    private string _id = "";
    private ICardActionContext? _page;
    private SceneObject? _badge;

    private SongCardRenderer() { }

    /// <summary>When the song became a favourite; the value is null if it is none. The property itself is null on pages
    /// without favourites.</summary>
    public IMutableObservable<Ref<DateTime>?>? FavouriteStatus { get; private set; }

    public static SceneObject Build()
    {
        SongCardRenderer card = new();
        card._favourite.Changed.AddListener(card.OnFavouriteToggled);
        var view = CardBackground.Build("Song card", Anchored.Top(Height), Cards.Radius, card, card.Select);
        return view.With(
            new SceneObject("Favourite")
            {
                Anchored.Right(38, Buttons.IconSize, Buttons.IconSize), new Touchable(), card._favourite,
                new FocusRing(),
                new SceneObject("Heart") { Anchored.Middle(22, 22), card._heart },
            },
            Buttons.Icon("three-dots", card.OnContextMenuButtonClick, Anchored.Right(2, 40, 40)));
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        SongItem item = new(json);
        var id = _id = item.Id;
        var (isNew, stars) = (IsNew(item, id), StarsOf(id));
        // The page renders all its cards after any change, though most stay the same.
        if ((json.ToJson(), isNew, stars) is var state && state == _renderedState)
            return;
        _renderedState = state;
        _link = item.Link.TrimStart('/');
        _page = context as ICardActionContext;
        SubscribeToFavourite(id, context as IFavouriteContext);
        var chords = item.ChordNames;
        var (title, details) = SongCardText.Split(item.Title, item.Subtitle);
        Body.ReplaceChildren(
            SongAvatar3.Build(Anchored.Left(10, 60, 60), item.Genre, chords),
            BuildLine(9, 24, 8, [BuildTitle(title), .. isNew ? [Tags.New()] : NoTags]),
            BuildLine(33, 18, 4, [BuildText(details, "Caption 2"), .. BuildStars(stars)]),
            ChordTagRenderer.Render(LineRect(56, 20), chords, MaxTags));
    }

    private void OnContextMenuButtonClick()
    {
        if (_page is not null)
            _page.TriggerAction(_id, SongCardActions.ContextMenu);
        else
            SongContextMenu.OpenContextMenu(_id, null).LogErrors();
    }

    /// <summary>Shows how difficult the song is.</summary>
    public void ActivateDifficultyBadge(SongDifficulty difficulty)
    {
        _badge?.Destroy();
        _badge = SongDifficultyBadge.Build(difficulty);
        Object.Add(_badge);
    }

    public void Select() => RouterSingleton.PushUrl(_link);

    private static SceneObject[] NoTags => [];

    private static TirroModel Learner => CoreModelLocator.CoreModel.Value;

    private static SceneObject BuildTitle(string title)
    {
        var line = BuildText(title, "Title 2");
        line.Get<TextLabel>()?.MinSize = MinTitleSize;
        return line;
    }

    private static SceneObject BuildText(string text, string style) => Parts.Line(text, style, new());

    private static SceneObject BuildLine(float y, float height, float gap, IEnumerable<SceneObject> parts) =>
        new SceneObject("Line")
        {
            LineRect(y, height), new Mask(), new HorizontalGroup { Spacing = gap, Alignment = new(0, 0.5f) },
        }.With(parts);

    private static RectNode LineRect(float y, float height)
    {
        var rect = Anchored.Top(height, y);
        rect.SetOffsets(new(82, -y - height), new(-Buttons.IconSize - 42, -y));
        return rect;
    }

    private static bool IsNew(SongItem item, string id) =>
        item.Tags.Contains(NewTag) &&
        Learner.ContentVisits.GetSongVisitState(id) < ContentState.Visited;

    private static int StarsOf(string id) =>
        Learner.ProgressionData.SongSelfAssessmentEvents.TryGetValue(id, out var rating)
            ? Math.Clamp(rating.starAmount, 0, MaxStars)
            : 0;

    private static IEnumerable<SceneObject> BuildStars(int count) => Enumerable.Range(0, count).Select(static _ =>
        Parts.Icon("star-filled", Anchored.Middle(14, 14), "accent1")
            .With(new LayoutElement { Min = new(14) }));

    private void SubscribeToFavourite(string id, IFavouriteContext? context)
    {
        _favourite.Object.Active = context is not null;
        if (context is null || FavouriteStatus is not null)
            return;
        // The song of a card never changes, so the card subscribes only once.
        FavouriteStatus = context.Favourites.Cursor(id);
        SubscribeUntilDestroy(FavouriteStatus, addedAt => SetFavoriteStatus(addedAt is not null));
    }

    private void SetFavoriteStatus(bool status)
    {
        _favourite.SetWithoutEvent(status);
        _heart.Shape = Theme.Icon(status ? "heart-filled" : "heart");
        _heart.Colour = Theme.Colour(status ? "icon-primary" : "icon-dark");
    }

    private void OnFavouriteToggled(bool isFavourite)
    {
        _heart.Rect.Scale = new(1.2f);
        _heart.Rect.TweenScale(1, 0.2f);
        var addedAt = isFavourite ? new Ref<DateTime>(PlaylistData.Now) : null;
        FavouriteStatus?.Swap(_ => addedAt);
    }
}
