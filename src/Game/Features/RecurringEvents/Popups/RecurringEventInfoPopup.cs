namespace RibbonRoom;

/// <summary>Explains an event step by step. An event with other steps derives from it, or only names another view.</summary>
public class RecurringEventInfoPopup : BasePopup, IEventReceiver<RecurringEvent.FinishEventOnUpdateTick>
{
    /// <summary>Appear one after another.</summary>
    public List<Node> AnimateObjects = [];
    public List<Label> TutorialTexts = [];

    /// <summary>The event's currency at level 1, and what two of them make.</summary>
    public List<Picture> CurrencyImages = [];
    public Picture? MergedImage;

    /// <summary>The strip icon's picture.</summary>
    public Picture? GoalImage;

    protected RecurringEventHandlerBase Handler { get; private set; } = null!;

    public override string GetName() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool DisableDismissWithBackgroundClick() => false;

    public virtual void Initialize(RecurringEventHandlerBase handler)
    {
        Handler = handler;
        if (handler.IsTutorialRunning)
            Lessons.Finish(TutorialIndex.FeatureInfoButton);
        TitleText?.Text = handler.Text("key_main_popup_title");
        ArrangeObjects();
        Label.Match(TutorialTexts);
        BringIn(AnimateObjects).Forget();
    }

    public override void SetTrigger(bool isUserClick, bool isGameplay) => SetTrigger(Handler.GetReportName());

    public void OnEvent(RecurringEvent.FinishEventOnUpdateTick e)
    {
        if (e.recurringEventHandlerBase == Handler)
            Close();
    }

    /// <summary>Fills in the event's texts and pictures.</summary>
    protected virtual void ArrangeObjects()
    {
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = Handler.Text($"key_info_popup_{i}");
        GoalImage?.Sprite = Handler.Content.MetaIconSprite ?? GoalImage.Sprite;
        if (Handler is not IBoardItemCurrencyHandler currency)
            return;
        CurrencyImages.ForEach(picture => picture.Sprite = currency.GetLevelCurrencyImage());
        MergedImage?.Sprite = currency.GetCurrencySet().Items[1].Image;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        EventBus<RecurringEvent.CloseInfoPopup>.Raise(new());
    }
}
