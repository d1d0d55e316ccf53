/*
 * Keeps the home icon in step with the event that its handler currently shows. Each frame fetches
 * the theme, applies it only when it differs from _appliedTheme, and refreshes the countdown. A
 * click completes the icon's tutorial step and opens the event popup through the handler.
 */
namespace RibbonRoom;

public class BoardWeekHomeIcon : BaseHomeIcon, IEventThemed
{
    public Picture EmblemPicture = null!;
    public Figure EmblemFigure = null!;
    public FeatureCountdownView Countdown = null!;

    private BoardWeekThemeData? _appliedTheme;

    public bool UsesEventTheme => true;

    private BoardWeekHandler Handler => (BoardWeekHandler)Feature!;

    public void OnClick()
    {
        Tutorials.NotifyOfStepActionDone(TutorialStepId.BoardEventIcon);
        Handler.OpenEventPopup();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        // Runs one update right away, so that the emblem and countdown are filled on creation.
        UpdateEveryFrame();
    }

    protected override void UpdateEveryFrame()
    {
        // Without a theme the icon keeps its last look and countdown.
        if (Handler.GetShownEventTheme() is not { } eventData)
            return;
        if (_appliedTheme != eventData)
            ApplyTheme(eventData);
        var remainingMs = Handler.MsUntilEventStartsOrEnds;
        Countdown.ShowCountdownOrFinishedText(remainingMs);
        // When the countdown hits zero the tutorial step is completed without a click.
        if (remainingMs == 0)
            Tutorials.NotifyOfStepActionDone(TutorialStepId.BoardEventIcon);
    }

    private void ApplyTheme(BoardWeekThemeData eventTheme)
    {
        // A new icon applies the event's theme automatically. If the next event starts while the icon exists, the new theme must be applied
        // here.
        var wasIconCreatedWithEarlierTheme = _appliedTheme != null;
        if (wasIconCreatedWithEarlierTheme)
            EventThemeApplier.ApplyThemeToTree(Node, eventTheme);
        _appliedTheme = eventTheme;
        EmblemPicture.Sprite = eventTheme.Emblem;
        var animationName = eventTheme.IconAnimation;
        // Picture and figure exclude each other: a theme with an IconAnimation shows the figure,
        // one without it the picture.
        EmblemPicture.Node.SetActive(animationName == null);
        EmblemFigure.Node.SetActive(animationName != null);
        if (animationName == null)
            return;
        EmblemFigure.Data = FigureData.Get(animationName);
        EmblemFigure.PlayClip(eventTheme.MetaIconAnimName, loop: true);
    }
}
