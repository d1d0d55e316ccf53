/*
 * Zooms the home camera in for a makeover and back out, and moves the option panel along with it.
 * Both zooms start from the default size and height, which InitializeHomeCameraDefaults must have
 * stored before the camera first moves. The canvases are released before a zoom and pinned again
 * only after zooming out. The panel's scale is stored when it slides in and given back when it has
 * slid out.
 */
namespace RibbonRoom;

public partial class CameraController
{
    private const float SecondsBeforeAndAfterZoom = 0.1f;
    private const float ZoomInDurationFactor = 0.75f;
    private const float MakeoverOptionPanelStartOffsetInHalfScreens = 1.25f,
        MakeoverOptionPanelSlideOutDistanceInHalfScreens = 0.5f,
        MakeoverOptionPanelSlideOutSeconds = 0.2f;

    /// <summary>
    /// The final position of the option panel while the camera is zoomed in: its distance below the center of the screen, in half screen
    /// heights.
    /// </summary>
    public float MakeoverOptionPanelFinalOffsetInHalfScreens = 0.83f;

    private float _defaultHomeCameraSize;
    private float _defaultHomeCameraY;
    private Vector2? _makeoverOptionPanelScaleBeforeZoom;

    /// <summary>The camera settings for one makeover task.</summary>
    public record struct MakeoverCameraSettings(
        string Name,
        float ZoomInDuration,
        float ZoomOutDuration,
        float ZoomInScaler,
        float ZoomInOffsetY
    );

    public async Task ZoomIn(MakeoverCameraSettings cameraSettings, Node? optionPanel)
    {
        // With a default height of 0 and size of 10, a scaler of 0.5 and an offset of 2 give
        // height 2 and size 5. The panel then ends at 2 - 5 * 0.83 = -2.15. A duration of 2
        // seconds is shortened to 1.5.
        var seconds = cameraSettings.ZoomInDuration * ZoomInDurationFactor;
        var y = _defaultHomeCameraY + cameraSettings.ZoomInOffsetY;
        var size = cameraSettings.ZoomInScaler * _defaultHomeCameraSize;
        SetHomeCanvasesPinnedToScreen(isPinned: false);

        if (optionPanel != null)
            SlideMakeoverOptionPanelIn(
                optionPanel,
                y - size * MakeoverOptionPanelFinalOffsetInHalfScreens,
                cameraSettings.ZoomInScaler,
                seconds
            );

        // Input stays blocked until this task ends, and the using also lifts the block if the wait
        // is cancelled.
        using var inputBlock = InputBlocker.Block(this);
        await ZoomHomeCamera(y, size, seconds).WaitForEnd(DestroyToken);
    }

    private void SlideMakeoverOptionPanelIn(Node panel, float targetY, float scaleFactor, float seconds)
    {
        // Completing a slide-out that still runs restores the panel's scale and clears the stored
        // one, so the next line reads the true scale. It also hides the panel, which is why the
        // panel is activated only afterwards.
        panel.KillTweens(complete: true);
        // Keeps the first scale if the panel slides in again without having slid out; otherwise
        // the already scaled size would be taken as the original.
        _makeoverOptionPanelScaleBeforeZoom ??= panel.Scale;
        panel.WorldPosition = new(0, _defaultHomeCameraY - HomeCamera!.Size * MakeoverOptionPanelStartOffsetInHalfScreens);
        panel.SetActive(true);
        panel.MoveY(targetY, seconds).SetDelay(SecondsBeforeAndAfterZoom);
        panel.ScaleTo(_makeoverOptionPanelScaleBeforeZoom.Value * scaleFactor, seconds).SetDelay(SecondsBeforeAndAfterZoom);
    }

    public async Task ZoomOut(MakeoverCameraSettings cameraSettings, Node? optionPanel)
    {
        using var inputBlock = InputBlocker.Block();
        SetHomeCanvasesPinnedToScreen(isPinned: false);
        if (optionPanel != null)
            SlideMakeoverOptionPanelOut(optionPanel);

        await ZoomHomeCamera(_defaultHomeCameraY, _defaultHomeCameraSize, cameraSettings.ZoomOutDuration).WaitForEnd(DestroyToken);
        // Comes after the wait, because pinned canvases do not take part in the zoom and would
        // jump if pinned earlier.
        SetHomeCanvasesPinnedToScreen(isPinned: true);
        await Async.Delay(SecondsBeforeAndAfterZoom, DestroyToken);
    }

    /// <summary>Moves the option panel down and out of the screen.</summary>
    public void SlideMakeoverOptionPanelOut(Node panel)
    {
        // Stops a slide-in where it is instead of completing it, so the panel leaves from its
        // current position. An inactive panel gets a duration of 0 but still goes through the
        // completion step, which resets its scale.
        panel.KillTweens();
        panel
            .MoveY(
                panel.WorldPosition.Y - HomeCamera!.Size * MakeoverOptionPanelSlideOutDistanceInHalfScreens,
                panel.Active ? MakeoverOptionPanelSlideOutSeconds : 0
            )
            .SetEase(Ease.InQuad)
            .OnComplete(() =>
            {
                panel.SetActive(false);
                panel.Scale = _makeoverOptionPanelScaleBeforeZoom ?? panel.Scale;
                _makeoverOptionPanelScaleBeforeZoom = null;
            });
    }

    private Tween ZoomHomeCamera(float y, float size, float seconds)
    {
        // Height and size change with the same delay and duration, so the end of the returned size
        // tween stands for both.
        var camera = HomeCamera!;
        camera.Node.MoveY(y, seconds).SetDelay(SecondsBeforeAndAfterZoom);
        return camera.Zoom(size, seconds).SetDelay(SecondsBeforeAndAfterZoom);
    }

    /// <summary>Pins the canvases of the home screen to the screen, or releases them. Zooming affects only released canvases.</summary>
    private void SetHomeCanvasesPinnedToScreen(bool isPinned)
    {
        HomeCanvas?.Enabled = isPinned;
        HomeOverlayCanvas?.Enabled = isPinned;
    }

    private void InitializeHomeCameraDefaults()
    {
        if (HomeCamera == null)
            return;
        _defaultHomeCameraSize = HomeCamera.Size;
        _defaultHomeCameraY = HomeCamera.Node.WorldPosition.Y;
    }
}
