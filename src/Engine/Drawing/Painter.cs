using SkiaSharp;

namespace Engine;

/// Draws the scenes when something has changed.
public sealed class Painter(Stage stage)
{
    private bool _marked = true;

    internal void Mark(Graphic graphic) => _marked = true;

    internal void MarkAll() => _marked = true;

    internal void Draw()
    {
        if (!_marked)
            return;
        _marked = false;
        var surface = stage.Surface;
        var canvas = surface.Picture.Canvas;
        var ground = surface.Background;
        canvas.Clear(new SKColorF(ground.R, ground.G, ground.B, ground.A));
        foreach (var scene in stage.Scenes.Loaded)
            foreach (var root in scene.Roots)
                Draw(canvas, root);
        canvas.Flush();
    }

    private void Draw(SKCanvas canvas, SceneObject target)
    {
        if (!target.ActiveInTree || target.RectOrNone is null && target.Children.Count == 0)
            return;
        var rect = target.Rect;
        var world = rect.ToWorld;
        var size = rect.Size;
        foreach (var component in target.Components)
            if (component is Graphic { ActiveAndEnabled: true } graphic)
            {
                // From the surface, whose y grows downwards, to the upper left corner of the rectangle.
                var corner = Matrix3x2.CreateScale(1, -1) *
                    Matrix3x2.CreateTranslation(new Vector2(0, 1) * size - rect.Pivot * size) * world *
                    Matrix3x2.CreateScale(1, -1) * Matrix3x2.CreateTranslation(0, stage.Surface.Height);
                canvas.SetMatrix(new SKMatrix(
                    corner.M11, corner.M21, corner.M31, corner.M12, corner.M22, corner.M32, 0, 0, 1));
                graphic.Draw(new DrawArea(canvas, size.X, size.Y, 1));
            }

        foreach (var child in target.Children)
            Draw(canvas, child);
    }
}
