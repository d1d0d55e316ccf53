/*
 * Explains a recurring event with numbered texts and pictures that appear one after another.
 * Initialize stores the handler, lets FillTextsAndPictures fill the view, and only then evens out
 * the font sizes and starts the reveal. The popup closes itself when its own event finishes, and
 * announces its end over the event bus when it is destroyed.
 */
namespace RibbonRoom;

/// <summary>Explains an event in several steps.</summary>
public class RecurringEventInfoPopup : BasePopup, IEventReceiver<RecurringEvent.EventFinished>
{
    public List<Node> NodesShownOneByOne = [];
    public List<Label> TutorialTexts = [];

    /// <summary>The pictures of the event's items of level 1 and level 2.</summary>
    public List<Picture> Level1ItemPictures = [];
    public Picture? Level2ItemPicture;

    public Picture? EventIconPicture;

    protected RecurringEventHandlerBase Handler { get; private set; } = null!;

    /// <summary>
    /// The parts are joined without a separator, giving "feature_infoboard" or "feature_infometa".
    /// </summary>
    public override string GetNameForAnalytics() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool IgnoresBackgroundClicks() => false;

    public virtual void Initialize(RecurringEventHandlerBase handler)
    {
        Handler = handler;
        if (handler.IsTutorialRunning)
            Tutorials.NotifyOfStepActionDone(TutorialStepId.FeatureInfoButton);
        TitleText?.Text = handler.GetEventText("key_main_popup_title");
        FillTextsAndPictures();
        // Has to follow the filling of the texts, since the common size depends on what the labels
        // contain.
        Label.EqualizeFontSizes(TutorialTexts);
        ShowPartsOneByOne(NodesShownOneByOne).FireAndForget();
    }

    /// <summary>
    /// Ignores both arguments and reports the event's name instead, so Handler must be set before
    /// this is called.
    /// </summary>
    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown) => SetOpenReason(Handler.GetFeatureNameForAnalytics());

    public void OnEvent(RecurringEvent.EventFinished e)
    {
        // Other events raise the same message, so only the one from this popup's handler closes
        // it.
        if (e.EventHandler == Handler)
            Close();
    }

    protected virtual void FillTextsAndPictures()
    {
        // The label's position in the list picks the key: three labels take key_info_popup_0 to
        // key_info_popup_2.
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = Handler.GetEventText($"key_info_popup_{i}");
        EventIconPicture?.Sprite = Handler.Content.MetaIconSprite ?? EventIconPicture.Sprite;
        // Events without currency items are done here, and their item pictures stay as the prefab
        // has them.
        if (Handler is not IEventWithCurrencyItems currency)
            return;
        Level1ItemPictures.ForEach(picture => picture.Sprite = currency.GetLevel1CurrencyItemImage());
        // The list counts from 0, so index 1 is the item of level 2. The set needs two items if
        // this picture exists.
        Level2ItemPicture?.Sprite = currency.GetCurrencyItemSet().Items[1].Image;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Raised on destruction rather than on a click, so it is sent however the popup goes away.
        EventBus<RecurringEvent.CloseInfoPopup>.Raise(new());
    }
}
