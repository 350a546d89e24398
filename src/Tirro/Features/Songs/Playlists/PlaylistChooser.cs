using Modules.Content.Music;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Adds songs to playlists, and asks for the names of new ones.</summary>
internal static class PlaylistChooser
{
    private const string NewPlaylist = "new";
    private const string Confirmed = "0";
    private const string Back = "back";
    private const string Untitled = "Untitled";
    private const float ToastSeconds = 4;

    /// <summary>The learner's playlists by id.</summary>
    public static IMutableObservable<IAssocable<string, PlaylistData>> PlaylistModel =>
        CoreModelLocator.CoreModel.CursorMySongs().CursorPlaylists();

    /// <summary>Lets the learner choose a playlist or create one, and adds the song to it.</summary>
    public static async Task AddSongToPlaylistOrCreatePlaylist(string songId)
    {
        while (true)
        {
            var chosen = await ChoosePlaylist(songId);
            if (PlaylistModel.Value.ContainsKey(chosen))
            {
                AddToPlaylist(chosen, songId, "");
                return;
            }

            if (chosen != NewPlaylist)
                return;
            var (answer, name) = await Prompt("Give your playlist a name", "", "Create playlist", Back);
            if (answer == Confirmed)
                AddToPlaylist(PlaylistData.NewUid(), songId, FindUniqueName(name));
            if (answer != Back)
                return;
        }
    }

    /// <summary>Asks for the name of a playlist. It returns null if the learner cancels, or leaves the name of an
    /// existing playlist as it is.</summary>
    public static async Task<string?> PromptForName(string title, string defaultName, bool isRenamingPlaylist)
    {
        var (answer, name) = await Prompt(title, defaultName, isRenamingPlaylist ? "Save" : "Create playlist", null);
        var isUnchanged = isRenamingPlaylist && (string.IsNullOrWhiteSpace(name) || name == defaultName);
        return answer == Confirmed && !isUnchanged ? FindUniqueName(name) : null;
    }

    /// <summary>Makes a name that isn't empty and that no other playlist has.</summary>
    public static string FindUniqueName(string name)
    {
        string[] existingNames = [.. PlaylistModel.Value.Values.Select(static list => list.name)];
        return PlaylistNames.GenerateUniqueName(string.IsNullOrWhiteSpace(name) ? Untitled : name, existingNames);
    }

    /// <summary>Creates a playlist and returns its id.</summary>
    public static string CreatePlaylist(string name, IEnumerable<string> songs)
    {
        var id = PlaylistData.NewUid();
        Save(id, new(name, PlaylistData.Now, null, songs));
        return id;
    }

    /// <summary>Saves a playlist under an id, and replaces an existing one.</summary>
    public static void Save(string id, PlaylistData list) => PlaylistModel.Swap(lists => lists.Assoc(id, list));

    public static void RemoveFromPlaylist(string id, ISong song)
    {
        if (!PlaylistModel.Value.TryGetValue(id, out var playlist))
            return;
        PlaylistModel.Cursor(id).Swap(list => list?.Value.Remove(song.Id));
        UndoToast.Show($"Removed: {song.Title}", "trash", () => Save(id, playlist));
    }

    private static void AddToPlaylist(string playlistId, string songId, string playlistNameIfNew)
    {
        var now = PlaylistData.Now;
        PlaylistModel.Swap(lists =>
        {
            var list = lists.TryGetValue(playlistId, out var old) ? old : PlaylistData.New(playlistNameIfNew);
            return lists.Assoc(playlistId, list.Append(now, songId));
        });
        var name = PlaylistModel.Value.TryGetValue(playlistId, out var playlist) ? playlist.name : playlistNameIfNew;
        ToastManager.Show(
            $"Added to {name}", position: ToastPosition.Bottom, duration: ToastSeconds,
            action: new("View", () => RouterSingleton.PushUrl("play/playlist?id=" + playlistId)));
    }

    /// <summary>Asks for a playlist. Those that already have the song can't be chosen.</summary>
    private static async Task<string> ChoosePlaylist(string songId)
    {
        PlaylistContent lists = new(PlaylistModel.Value) { DisableSongs = [songId] };
        return await SheetFrame.Show("Playlists", sheet =>
        [
            Sections.Heading("Add to a playlist"),
            Menus.Card("Lists",
            [
                Menus.Action("plus", "New playlist", () => sheet.Dismiss(NewPlaylist), hasSubmenu: true),
                .. lists.Playlists.Select(list => lists.ShouldPlaylistBeDisabled(list.Key, list.Value)
                    ? Menus.Action("check", list.Value.name, null)
                    : Menus.Action("playlist", list.Value.name, () => sheet.Dismiss(list.Key))),
            ]),
        ]);
    }

    /// <summary>Asks for a name on a sheet.</summary>
    /// <param name="title">The heading of the sheet.</param>
    /// <param name="defaultName">The name that stands in the field at first.</param>
    /// <param name="button">The text of the button that confirms the name.</param>
    /// <param name="back">The answer if the learner goes back; null if there is no button for that.</param>
    /// <returns>The answer is <see cref="Confirmed"/>, <paramref name="back"/>, or another text if the sheet was closed
    /// without a choice.</returns>
    private static async Task<(string Answer, string Name)> Prompt(
        string title, string defaultName, string button, string? back)
    {
        var name = defaultName;
        var answer = await SheetFrame.Show("Name", sheet =>
        {
            var field = Fields.Text("Name", typed => name = typed);
            field.Get<TextField>()?.Text = defaultName;
            field.Add(new TextFieldAutoFocuser());
            return
            [
                Sections.Heading(title), field,
                Buttons.Primary(button, () => Confirm(sheet, field)),
                .. back is null ? Array.Empty<SceneObject>() : [Buttons.Tertiary("Back", () => sheet.Dismiss(back))],
            ];
        });
        return (answer, name.Trim());

        // Without a name, a new playlist isn't created yet, while an existing one keeps its name.
        void Confirm(Dismissible sheet, SceneObject field)
        {
            if (string.IsNullOrWhiteSpace(name) && defaultName.Length == 0)
                field.Get<TextField>()?.Activate();
            else
                sheet.Dismiss(Confirmed);
        }
    }
}
