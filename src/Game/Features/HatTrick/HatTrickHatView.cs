/*
 * Switches a hat between closed and opened by toggling the nodes of its figure, stand and button.
 * Clicks are only passed on to the callback from Initialize, which has to run before the hat is
 * used. PlayOpeningAnimation doesn't touch IsOpened, so the flag has to be set separately for
 * PlayDisappearAnimation to fade the stand.
 */
namespace RibbonRoom;

/// <summary>A hat on a shelf. After it was opened, only its stand remains.</summary>
public sealed class HatTrickHatView : Component
{
    /// <summary>The size of the hat's picture.</summary>
    public const float HatDrawingWidth = 200,
        HatDrawingHeight = 190;

    public Figure HatFigure = null!;
    public Picture HatStandPicture = null!;
    public Button HatButton = null!;

    private Action<HatTrickHatView>? _onHatClicked;

    /// <summary>The index of the hat in its level and in the save.</summary>
    public int HatIndex { get; private set; }

    public bool IsOpened { get; set; }

    public Vector2 CenterPosition => HatButton.Node.WorldPosition;

    public void Initialize(int hatIndex, HatTrickHatSkin skin, bool isOpened, Action<HatTrickHatView> onHatClicked)
    {
        HatIndex = hatIndex;
        IsOpened = isOpened;
        _onHatClicked = onHatClicked;
        HatFigure.SetSkins($"{skin}");
        // Even a closed hat starts invisible, and PlayArrivalAnimation shows its figure after a
        // delay, so the hats of a level can appear one after another.
        HatFigure.Node.SetActive(false);
        HatStandPicture.Node.SetActive(isOpened);
        HatButton.Node.SetActive(!isOpened);
    }

    public void OnClicked() => _onHatClicked?.Invoke(this);

    public async Task PlayArrivalAnimation(float delaySeconds)
    {
        await Async.Delay(delaySeconds, DestroyToken);
        HatFigure.Node.SetActive(true);
        HatFigure.PlayClip("ARRIVAL");
    }

    public void PlayHatIdleAnimation() => HatFigure.PlayClip("IDLE");

    public void PlayOpeningAnimation()
    {
        HatFigure.PlayClip("OPEN");
        // The button goes off as soon as the OPEN clip starts, so a second click during the clip
        // cannot reach the callback.
        HatButton.Node.SetActive(false);
        HatStandPicture.Node.SetActive(true);
        AnimationPreset.GetByName("PopIn").StartAnimation(HatStandPicture.Node);
    }

    public async Task PlayDisappearAnimation(float delaySeconds)
    {
        await Async.Delay(delaySeconds, DestroyToken);
        if (IsOpened)
            _ = HatStandPicture.Fade(0, 0.2f);
        else
            HatFigure.PlayClip("LEAVE");
    }
}
