namespace RibbonRoom;

/// <summary>One hat on its shelf. Once it has been opened, only the stand is left.</summary>
public sealed class HatTrickHatView : Component
{
    /// <summary>As drawn.</summary>
    public const float DrawnWidth = 200,
        DrawnHeight = 190;

    public Figure HatFigure = null!;
    public Picture HatStandPicture = null!;
    public Button ClickButton = null!;

    private Action<HatTrickHatView>? _onHatClicked;

    /// <summary>Its number in the level, and in the saved record.</summary>
    public int Index { get; private set; }

    public bool IsOpened { get; set; }

    public Vector2 CenterPosition => ClickButton.Node.WorldPosition;

    public void Initialize(int index, HatTrickHatSkin hatName, bool isOpened, Action<HatTrickHatView> onHatClicked)
    {
        Index = index;
        IsOpened = isOpened;
        _onHatClicked = onHatClicked;
        HatFigure.SetSkins($"{hatName}");
        HatFigure.Node.SetActive(false);
        HatStandPicture.Node.SetActive(isOpened);
        ClickButton.Node.SetActive(!isOpened);
    }

    public void OnClicked() => _onHatClicked?.Invoke(this);

    public async Task PlayArrival(float delay)
    {
        await Async.Delay(delay, DestroyToken);
        HatFigure.Node.SetActive(true);
        HatFigure.PlayClip("ARRIVAL");
    }

    public void PlayHatIdleAnimation() => HatFigure.PlayClip("IDLE");

    public void PlayOpening()
    {
        HatFigure.PlayClip("OPEN");
        ClickButton.Node.SetActive(false);
        HatStandPicture.Node.SetActive(true);
        AnimationLoop.Named("PopIn").StartAnimation(HatStandPicture.Node);
    }

    public async Task PlayDisappearance(float delay)
    {
        await Async.Delay(delay, DestroyToken);
        if (IsOpened)
            _ = HatStandPicture.Fade(0, 0.2f);
        else
            HatFigure.PlayClip("LEAVE");
    }
}
