/*
 * Lays out the certificate once in code and uses that layout for the screen, the PNG and the PDF.
 * SetupA4Diploma builds a new object tree on each call; the page shows one directly, while
 * RenderPng and ToPdf go through RenderInScene, which loads a fresh tree into a temporary scene,
 * runs the given renderer and unloads the scene. Rendering relies on the running stage, so the
 * overload for emails, which may start on another thread, first moves to the main thread. No state
 * is kept between calls.
 */
using System.Globalization;
using Backend;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>Builds the certificate for the page, and renders it as a PNG and as a PDF.</summary>
internal static class DiplomaA4
{
    /// <summary>
    /// The certificate is laid out in these units, with the proportions of A4. The positions below
    /// are fixed numbers that fit this size, so changing it means moving them, too. ClaimedDiploma
    /// also uses the height to scale the page.
    /// </summary>
    public const float Width = 420;
    public const float Height = 594;

    private const float Margin = 20;
    private const float NameWidth = 340;
    private const float NameSize = 40;
    private const float MinNameSize = 8;

    /// <summary>The width of A4 in points.</summary>
    private const float PaperWidth = 595;

    /// <summary>The horizontal positions of the strings on which the medal hangs, from the middle.</summary>
    private static readonly float[] Strings = [-27, -9, 9, 27];

    /// <summary>Makes the PDF for an email. It can be called from any thread, and renders on the main thread.</summary>
    public static byte[] ToPdf(Certificate certificate)
    {
        // Send returns only after the main thread has run the callback, so the file is filled in
        // before it is returned. Without a context nothing is rendered, and the result is the
        // empty array.
        var file = Array.Empty<byte>();
        // The template is the diploma's Id, compared with exact case. An unknown one throws here,
        // on the caller's thread, before anything is rendered.
        var diploma = Diploma.All.FirstOrDefault(diploma => diploma.Id == certificate.Template)
            ?? throw new ArgumentException($"There is no diploma \"{certificate.Template}\".", nameof(certificate));
        MainThread.Context?.Send(_ => file = ToPdf(diploma, certificate.Name, certificate.Date), null);
        return file;
    }

    /// <summary>
    /// Scales the layout to the paper: 595 / 420 is about 1.417, which turns the height of 594 into
    /// about 842 points, the height of A4. It must run on the main thread, where the other overload
    /// sends it.
    /// </summary>
    public static byte[] ToPdf(Diploma diploma, string userName, string date) =>
        RenderInScene(
            diploma, userName, date, static sheet => Stage.Running.Renderer.RenderPdf(sheet, PaperWidth / Width));

    /// <summary>Makes the PNG, with four pixels for each unit of the layout.</summary>
    public static byte[] RenderPng(Diploma diploma, string userName, string date) =>
        RenderInScene(diploma, userName, date, static sheet =>
        {
            // At four pixels per unit, the picture is 1680 by 2376 pixels.
            var picture = Stage.Running.Renderer.Render(sheet, 4);
            Log.Warning(
                $"Rendering canvas {sheet.Name} to texture with size {picture.Width}x{picture.Height}");
            // The bytes have to be taken before the picture is destroyed.
            var file = picture.ToPng();
            picture.Destroy();
            return file;
        });

    public static SceneObject SetupA4Diploma(Diploma diploma, string userName, string date) => new("Certificate")
    {
        Anchored.Middle(Width, Height), new RoundedImage { Radius = 4 },
        new SceneObject("Sheet")
        {
            RectNode.Fill(Margin), new Mask(),
            new RoundedImage { Gradient = Theme.Gradient(diploma.BackgroundGradientKey) },
            new SceneObject("Ornament") { RectNode.Fill() }
                .With(Parts.Rosette(0, Height - 2 * Margin, 100, 0.5f, RosetteRings))
                .With(Parts.Rosette(Width - 2 * Margin, Height - 2 * Margin, 100, 0.5f, RosetteRings)),
            ArcHeader.Build(diploma.ForegroundGradientKey, Width - 2 * Margin, 160, 30),
            new SceneObject("Strings") { Anchored.Top(150) }.With(Strings.Select(static x => new SceneObject("String")
            {
                new RectNode
                {
                    // Anchored to the middle and stretched from top to bottom of the parent, so
                    // the string is 2 wide and as tall as "Strings", with x as its offset from the
                    // middle.
                    AnchorMin = new(0.5f, 0), AnchorMax = new(0.5f, 1), Position = new(x, 0), SizeDelta = new(2, 0),
                },
                new RoundedImage { Colour = Colour.White.WithAlpha(0.85f) },
            })),
            new SceneObject("Frame")
            {
                RectNode.Fill(), new RoundedImage
                {
                    Colour = Colour.Clear, Border = 1.5f, BorderColour = Theme.Colour(diploma.AccentColorKey),
                },
            },
        },
        new SceneObject("Medal")
        {
            Anchored.TopLeft(148, 114, 124, 124), new RoundedImage { Radius = CornerRadius.Capsule },
            Pictures.Medal(Anchored.Middle(108, 108), diploma.Icon, "streak gradient"),
        },
        Parts.Text(
            "D I P L O M A", "Title 3", Anchored.Top(20, 267), diploma.AccentColorKey, HorizontalAlignment.Center),
        new SceneObject("Name") { Anchored.Top(56, 290, (Width - NameWidth) / 2), BuildNameLabel(userName) },
        new SceneObject("Line")
        {
            Anchored.TopLeft(150, 354, 120, 3),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(diploma.AccentColorKey) },
        },
        Parts.Text($"For completing <b>{diploma.Name}</b>\non Tirro Ukulele App", "Body 1", Anchored.Top(56, 374), null,
            HorizontalAlignment.Center),
        BuildSignature(50, date, "Date"), BuildSignature(228, "Your Tirro teacher", "Instructor"),
    };

    /// <summary>Formats a date as the learner's country writes it.</summary>
    public static string FormatDate(DateTime day) => day.ToString("MMMM d, yyyy", CultureInfo.CurrentCulture);

    private static (float Radius, float Width)[] RosetteRings =>
        [(0.57f, 0.12f), (0.94f, 0.05f), (1.3f, 0.12f), (1.65f, 0.05f)];

    /// <summary>Shrinks a long name until it fits. Tags in it are plain text.</summary>
    private static TextLabel BuildNameLabel(string userName)
    {
        // The name is filtered first, so that the width measured below is that of the text that is
        // shown.
        var name = Parts.Label(SupportedSymbols.Filter(userName, FontWeight.Bold), "Display", "text-primary",
            HorizontalAlignment.Center, VerticalAlignment.Middle);
        name.WithTags = false;
        name.Wrap = false;
        name.OverflowMode = TextOverflow.Ellipsis;
        // The full size must be set before measuring, since the scale is relative to it.
        name.Style = name.Style with { Size = NameSize, LineHeight = 0 };
        // A name 676 wide at size 40 gets the scale 338 / 676, or 0.5, and so size 20. Short names
        // keep size 40. From a width of 1690 on, the size stays at 8 and the ellipsis cuts the
        // rest. The lower bound of 1 avoids dividing by zero for an empty name.
        var scale = Math.Clamp((NameWidth - 2) / Math.Max(1, name.PreferredWidth), MinNameSize / NameSize, 1);
        // The letter spacing shrinks along with the size; otherwise the name would stay wider than
        // calculated.
        name.Style = name.Style with { Size = scale * NameSize, LetterSpacing = scale * name.Style.LetterSpacing };
        return name;
    }

    /// <summary>
    /// Each block is 142 wide. With x at 50 and 228, the two end at 192 and 370, which leaves 50
    /// free on both sides of the certificate.
    /// </summary>
    private static SceneObject BuildSignature(float x, string text, string caption) => new(caption)
    {
        Anchored.TopLeft(x, 482, 142, 56),
        Parts.Text(text, "Title 3", Anchored.Top(22), "text-primary", HorizontalAlignment.Center),
        new SceneObject("Line") { Anchored.Top(1.5f, 28), new RoundedImage { Colour = Theme.Colour("grey/500") } },
        Parts.Text(caption, "Caption 1", Anchored.Top(20, 35), null, HorizontalAlignment.Center),
    };

    /// <summary>Renders the sheet in a scene of its own, since only objects in a scene can be rendered.</summary>
    private static byte[] RenderInScene(Diploma diploma, string userName, string date, Func<SceneObject, byte[]> render)
    {
        // The sheet exists only for this call. The renderer has to return finished bytes, because
        // the scene is unloaded right after it, even if it throws.
        var sheet = SetupA4Diploma(diploma, userName, date);
        var scenes = Stage.Running.Scenes;
        var scene = scenes.Load("Certificate", sheet);
        try
        {
            return render(sheet);
        }
        finally
        {
            scenes.Unload(scene);
        }
    }
}
