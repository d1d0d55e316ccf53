/*
 * Shows one hat in its different states by switching its figure, its stand picture and its button
 * on and off. Initialize has to come first, as it stores the callback and hides the figure until
 * HatCreationDelay brings it in. Open changes only the visuals and leaves IsSelected alone, so the
 * flag has to be set from outside before DisappearHat chooses by it.
 */
namespace RibbonRoom;

/// <summary>One hat on its shelf. Once it has been opened, only the stand is left.</summary>
public sealed class HatTrickHatContainer : Component
{
    /// <summary>As drawn.</summary>
    public const float Width = 200,
        Height = 190;

    public Figure HatFigure = null!;
    public Picture LeftOverIcon = null!;
    public Button ClickButton = null!;

    private Action<HatTrickHatContainer>? _onHatSelected;

    /// <summary>Its number in the level, and in the saved record.</summary>
    public int Index { get; private set; }

    public bool IsSelected { get; set; }

    public Vector2 Middle => ClickButton.Node.WorldPosition;

    public void Initialize(int index, HatTrickHatNames hatName, bool isSelected, Action<HatTrickHatContainer> onHatSelected)
    {
        (Index, IsSelected, _onHatSelected) = (index, isSelected, onHatSelected);
        HatFigure.SetSkins($"{hatName}");
        HatFigure.Node.SetActive(false);
        LeftOverIcon.Node.SetActive(isSelected);
        // The button is active only on a closed hat, so a hat restored as opened takes no further
        // clicks.
        ClickButton.Node.SetActive(!isSelected);
    }

    public void OnClicked() => _onHatSelected?.Invoke(this);

    public async Task HatCreationDelay(float delay)
    {
        await Async.Delay(delay, Life);
        HatFigure.Node.SetActive(true);
        HatFigure.Play("ARRIVAL");
    }

    public void PlayHatIdleAnimation() => HatFigure.Play("IDLE");

    public void Open()
    {
        HatFigure.Play("OPEN");
        ClickButton.Node.SetActive(false);
        LeftOverIcon.Node.SetActive(true);
        AnimationLoop.Named("PopIn").StartAnim(LeftOverIcon.Node);
    }

    public async Task DisappearHat(float delay)
    {
        await Async.Delay(delay, Life);
        // An opened hat has its stand on show, which fades in 0.2 seconds, while a closed hat
        // leaves with its figure.
        if (IsSelected)
            _ = LeftOverIcon.Fade(0, 0.2f);
        else
            HatFigure.Play("LEAVE");
    }
}
