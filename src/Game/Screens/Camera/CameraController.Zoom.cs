/*
 * Frames the character for a makeover by moving and resizing the meta camera, with the option
 * panel travelling alongside. ZoomIn returns at once and reports through a callback, while ZoomOut
 * is awaited and raises an event at its end. Both work from the default size and height, so
 * RememberMetaDefaults has to run before the first zoom. DropPanel can also be called alone to
 * remove the panel.
 */
namespace RibbonRoom;

public partial class CameraController
{
    private const float ZoomDelay = 0.1f;
    private const float ZoomInShare = 0.75f;
    private const float PanelStartHalfHeights = 1.25f,
        PanelDropHalfHeights = 0.5f,
        PanelDropSeconds = 0.2f;

    /// <summary>How far below the zoomed camera's centre the option panel rests, in half heights.</summary>
    public float MetaOptionalPanelDistance = 0.83f;

    private float _metaCameraDefaultSize;
    private float _metaCameraDefaultY;
    private Vector2? _metaOptionalPanelDefaultScale;

    /// <summary>One framing of the character for a makeover.</summary>
    public record struct MetaCameraType(string Name, float ZoomInDuration, float ZoomOutDuration, float ZoomInScaler, float ZoomInOffsetY);

    /// <summary>
    /// Looked up at each access. If the service is not found the result is null, and PinCanvases
    /// skips that canvas.
    /// </summary>
    public ScreenSpace? MetaCanvas => ServiceLocator.Instance.Find<HomeScreenService>()?.MetaCanvas;
    public ScreenSpace? MetaOverlayCanvas => ServiceLocator.Instance.Find<MetaOverlayCanvasController>()?.Node.Get<ScreenSpace>();

    public void ZoomIn(MetaCameraType type, Node? optionPanel, Action whenNear)
    {
        // With a default size of 8, a scaler of 0.75 gives size 6, and the panel rests 6 * 0.83 =
        // 4.98 below the camera's centre. A duration of 0.4 becomes 0.3 seconds.
        var seconds = type.ZoomInDuration * ZoomInShare;
        var y = _metaCameraDefaultY + type.ZoomInOffsetY;
        var size = type.ZoomInScaler * _metaCameraDefaultSize;
        PinCanvases(false);

        if (optionPanel is { } panel)
        {
            // An unfinished drop is completed first, which restores the panel's scale before it is
            // read. The scale is stored only if none is held, so a repeated zoom does not store an
            // enlarged or shrunken one.
            panel.KillTweens(complete: true);
            var scale = _metaOptionalPanelDefaultScale ??= panel.Scale;
            panel.WorldPosition = new(0, _metaCameraDefaultY - MetaCamera!.Size * PanelStartHalfHeights);
            panel.SetActive(true);
            panel.MoveY(y - size * MetaOptionalPanelDistance, seconds).Delay(ZoomDelay);
            panel.ScaleTo(scale * type.ZoomInScaler, seconds).Delay(ZoomDelay);
        }

        var hold = ScreenInput.Hold(this);
        // The hold on input is tied to the tween's kill and not to its completion, so a zoom that
        // is cut short releases input too, without calling whenNear.
        Zoom(y, size, seconds).OnComplete(whenNear).OnKill(hold.Dispose);
    }

    public async Task ZoomOut(MetaCameraType type, Node? optionPanel, MetaEvent.MetaZoomOutFinish news)
    {
        using var hold = ScreenInput.Hold();
        PinCanvases(false);
        if (optionPanel != null)
            DropPanel(optionPanel);

        await Zoom(_metaCameraDefaultY, _metaCameraDefaultSize, type.ZoomOutDuration).Wait(Life);
        PinCanvases(true);
        await Async.Delay(ZoomDelay, Life);
        // Raised last, when the canvases are pinned again and the short pause is over, but while
        // input is still held.
        EventBus<MetaEvent.MetaZoomOutFinish>.Raise(news);
    }

    /// <summary>The options go down and out of the picture.</summary>
    public void DropPanel(Node panel)
    {
        panel.KillTweens();
        panel
            .MoveY(panel.WorldPosition.Y - MetaCamera!.Size * PanelDropHalfHeights, panel.Active ? PanelDropSeconds : 0)
            .With(Ease.InQuad)
            .OnComplete(() =>
            {
                panel.SetActive(false);
                // If no zoom stored a scale, the panel keeps the one it has. Clearing the field
                // lets the next ZoomIn store a fresh one.
                panel.Scale = _metaOptionalPanelDefaultScale ?? panel.Scale;
                _metaOptionalPanelDefaultScale = null;
            });
    }

    private Tween Zoom(float y, float size, float seconds)
    {
        var camera = MetaCamera!;
        camera.Node.MoveY(y, seconds).Delay(ZoomDelay);
        return camera.Zoom(size, seconds).Delay(ZoomDelay);
    }

    /// <summary>A canvas that isn't pinned to the screen stays behind in the world, and so grows with the zoom.</summary>
    private void PinCanvases(bool pinned)
    {
        MetaCanvas?.Enabled = pinned;
        MetaOverlayCanvas?.Enabled = pinned;
    }

    private void RememberMetaDefaults()
    {
        // Without a meta camera the defaults stay 0, and the zoom methods must not be called,
        // because they need the camera.
        if (MetaCamera == null)
            return;
        _metaCameraDefaultSize = MetaCamera.Size;
        _metaCameraDefaultY = MetaCamera.Node.WorldPosition.Y;
    }
}
