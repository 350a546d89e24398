/*
 * Builds the page that closes a diploma and handles what the learner does there. The constructor
 * lays out the page around a certificate from DiplomaA4 and at once starts the email request,
 * which runs on by itself. The save button has the certificate rendered anew as PNG and PDF and
 * hands both to the host; only if both succeed does it call the saved callback and change the
 * texts. PaperSize, attached to the page's object, refits the certificate on screen when the size
 * changes.
 */
using Backend;
using Modules.Init;
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The last step of a diploma: shows the certificate, saves it as a picture and as a PDF, and requests an
/// email with a copy.</summary>
internal sealed class ClaimedDiploma
{
    private const string Album = "Diplomas";

    private readonly TextLabel _message = Parts.Label(
        "Save the picture. You get a copy to print, too.", "Body 1", align: HorizontalAlignment.Center);
    private readonly SceneObject _saveButton;
    private readonly Diploma _diploma;
    private readonly string _userName;
    private readonly DateTime _date;
    private readonly Action _onSaved;

    public ClaimedDiploma(Diploma diploma, string userName, string email, DateTime date, Action saved)
    {
        _diploma = diploma;
        _userName = userName;
        _date = date;
        _onSaved = saved;
        // This label later shows a folder path, whose characters must not be read as tags.
        _message.WithTags = false;
        _saveButton = Buttons.Primary("Save the picture", DownloadDiplomaPng, icon: "download");
        var sheet = DiplomaA4.SetupA4Diploma(diploma, userName, DiplomaA4.FormatDate(date));
        // The shadow is only on this copy. The saved files come from sheets that DiplomaA4 builds
        // anew, so styling added here doesn't reach them.
        sheet.Get<RoundedImage>()?.Shadow = Theme.Elevation("3");
        // Greets with the part before the first space: "Ana Maria" gives "Ana", and a name without
        // a space is used whole.
        var title = Parts.Label($"Well deserved, {userName.Split(' ')[0]}!", "Heading 1",
            align: HorizontalAlignment.Center);
        title.WithTags = false;
        title.Wrap = false;
        title.OverflowMode = TextOverflow.Ellipsis;
        ReadingWidth column = new() { Top = 44 };
        LayoutElement paper = new();
        Object = PageFrame.Column(column, 0, 12,
            new SceneObject("Title") { title }, new SceneObject("Paper") { paper, sheet },
            Sections.Spacer(), new SceneObject("News") { _message }, FillViewHeight.FlexibleSpace(), _saveButton,
            Buttons.Secondary("Back to my progress",
                static () => RouterSingleton.ReplaceCurrentUrl("profile/", route: true)))
            .With(new FillViewHeight { InPortrait = true })
            .With(new PaperSize { Column = column, Paper = paper, Sheet = sheet.Rect });
        // Comes after the fields are set, since the request reads them. It isn't awaited, so the
        // page doesn't wait for the cloud. Each new instance sends one request.
        SendPdfRequest(email).LogErrors();
    }

    public SceneObject Object { get; }

    /// <summary>Asks the cloud to email the certificate. The page doesn't mention it, since it isn't known when the
    /// email will leave this computer.</summary>
    private async Task SendPdfRequest(string email)
    {
        // Handles only errors of the cloud. Any other exception ends the task and is left to
        // LogErrors in the constructor.
        try
        {
            var cloud = await ServiceManager.GetAsync<Cloud>();
            var response = await cloud.Functions.CallAsync("pdf_export", new Dictionary<string, object?>
            {
                ["templateName"] = _diploma.Id, ["userName"] = _userName, ["userEmail"] = email,
                ["date"] = DiplomaA4.FormatDate(_date),
            });
            Log.Message($"Response: {response.GetValueOrDefault("message", "No message field")}");
            Log.Message($"Success: {response.GetValueOrDefault("success", "No success field")}");
        }
        catch (CloudException error)
        {
            Log.Error($"Error sending PDF request: {error.Message}");
            if (error.InnerException is { } inner)
                Log.Error("Inner Exception: " + inner.Message);
        }
    }

    /// <summary>Saves the certificate as a PNG, and beside it as a PDF to print.</summary>
    private void DownloadDiplomaPng()
    {
        var date = DiplomaA4.FormatDate(_date);
        var host = Stage.Running.Host;
        // Both files are rendered and passed to the host before either result is checked, so one
        // of them may exist even when the save is reported as failed. The names depend only on the
        // diploma's id, so saving again uses the same ones.
        var picture = host.SavePicture(Album, _diploma.Id + ".png", DiplomaA4.RenderPng(_diploma, _userName, date));
        var pdf = host.SavePicture(Album, _diploma.Id + ".pdf", DiplomaA4.ToPdf(_diploma, _userName, date));
        if (picture is null || pdf is null)
        {
            Log.Message("Save to gallery failed");
            ErrorToasts.Show("The diploma could not be saved. Is there room on the disk?", position: ToastPosition.Top);
            return;
        }

        Log.Message("Saved to gallery: " + picture);
        // Runs after each successful save, so the callback can be called several times for one
        // page.
        _onSaved();
        _saveButton.GetOrAdd<SimpleButton>().Text = "Save it again";
        _message.Text = $"You'll find it, with a page to print, in {Path.GetDirectoryName(picture)}";
        ToastManager.Show($"Diploma \"{_diploma.Name}\" has been saved to your pictures", Theme.Icon("check"));
    }

    /// <summary>Scales the certificate, so that the title and the buttons stay in view.</summary>
    private sealed class PaperSize : Component, ISizeListener
    {
        private const float MaxPortraitScale = 0.82f;
        private const float MinScale = 0.25f;

        /// <summary>The height of the title, the message, the buttons and the smallest margin below them.</summary>
        private const float OtherContentHeight = 302;

        private const float MinBottomMargin = 24;
        private const float MaxBottomMargin = 72;

        public required ReadingWidth Column { get; init; }

        public required LayoutElement Paper { get; init; }

        public required RectNode Sheet { get; init; }

        public void SizeChanged()
        {
            // The certificate gets the height that the other content leaves. In landscape, a
            // height of 800 leaves 498, so the scale is 498 / 594, or about 0.84. In portrait, 900
            // leaves 598, which would allow more than 1 but is capped at 0.82. A height of 400
            // gives 0.25, the lower limit, and the content is then taller than the view.
            var space = Rect.Height - OtherContentHeight;
            var scale = Math.Clamp(
                space / DiplomaA4.Height, MinScale, Rect.Width > Rect.Height ? 1 : MaxPortraitScale);
            Sheet.Scale = new(scale);
            Paper.Preferred = new(-1, DiplomaA4.Height * scale + 8);
            // Height that the capped scale leaves over goes to the bottom margin, up to its
            // maximum: in portrait at 900, 24 + 598 - 487 is 135, which becomes 72.
            Column.Bottom = Math.Clamp(
                MinBottomMargin + space - DiplomaA4.Height * scale, MinBottomMargin, MaxBottomMargin);
        }

        /// <summary>
        /// Fits the certificate as soon as the component is enabled, without waiting for a change
        /// of size.
        /// </summary>
        protected override void EnableStep() => SizeChanged();
    }
}
