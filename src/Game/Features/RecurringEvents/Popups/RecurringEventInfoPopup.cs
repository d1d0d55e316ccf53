namespace RibbonRoom;

/// <summary>Explains an event step by step. An event with other steps derives from it, or only names another view.</summary>
public class RecurringEventInfoPopup : BasePopup, IEventReceiver<RecurringEvent.EventFinished>
{
    /// <summary>Appear one after another.</summary>
    public List<Node> NodesToReveal = [];
    public List<Label> TutorialTexts = [];

    /// <summary>The event's currency at level 1, and what two of them make.</summary>
    public List<Picture> CurrencyImages = [];
    public Picture? MergedCurrencyPicture;

    /// <summary>The strip icon's picture.</summary>
    public Picture? EventIconPicture;

    protected RecurringEventHandlerBase Handler { get; private set; } = null!;

    public override string GetReportedName() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool IgnoresBackgroundClicks() => false;

    public virtual void Initialize(RecurringEventHandlerBase handler)
    {
        Handler = handler;
        if (handler.IsTutorialRunning)
            Lessons.NotifyStepDone(TutorialStepId.FeatureInfoButton);
        TitleText?.Text = handler.GetText("key_main_popup_title");
        FillTextsAndPictures();
        Label.MatchFontSizes(TutorialTexts);
        ShowPartsOneByOne(NodesToReveal).FireAndForget();
    }

    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown) => SetOpenReason(Handler.GetReportName());

    public void OnEvent(RecurringEvent.EventFinished e)
    {
        if (e.EventHandler == Handler)
            Close();
    }

    /// <summary>Fills in the event's texts and pictures.</summary>
    protected virtual void FillTextsAndPictures()
    {
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = Handler.GetText($"key_info_popup_{i}");
        EventIconPicture?.Sprite = Handler.Content.MetaIconSprite ?? EventIconPicture.Sprite;
        if (Handler is not IItemCurrencyHandler currency)
            return;
        CurrencyImages.ForEach(picture => picture.Sprite = currency.GetLevel1CurrencyImage());
        MergedCurrencyPicture?.Sprite = currency.GetCurrencyItemSet().Items[1].Image;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        EventBus<RecurringEvent.CloseInfoPopup>.Raise(new());
    }
}
