/*
 * Fills the explanation of the running week from its theme: title, numbered texts, pictures and
 * the rewards of the last level. Initialize finishes by starting an unawaited sequence that
 * reveals the parts one by one, and OnCloseClicked hands control back to the week handler.
 */
namespace RibbonRoom;

/// <summary>Explains a board week. Closing it opens the <see cref="BoardWeekPopup"/> again.</summary>
public class BoardWeekInfoPopup : BasePopup, IEventThemed
{
    public List<Node> NodesShownOneByOne = [];
    public List<Label> TutorialTexts = [];
    public List<Picture> InfoPictures = [];
    public Picture EventPointIcon = null!,
        EnergyImage = null!;
    public Node GrandPrizeRewardsParent = null!;

    public bool UsesEventTheme => true;

    public override string GetNameForAnalytics() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize()
    {
        var weekHandler = CurrentGame.Features!.BoardWeekHandler;
        // Closes at once when no week is running or its theme is missing; the code below relies on
        // both.
        if (weekHandler.RunningWeekConfig is not { } week || weekHandler.GetEventTheme(week.Index) is not { } eventData)
        {
            Close();
            return;
        }
        TitleText!.Text = eventData.GetText("key_event_name");
        var eventRun = CurrentGame.Player!.FindBoardWeekEntity(week.Index)!;
        week.Levels.CreateLevelsOfEventRun(eventRun)[^1].ShowLevelRewards(GrandPrizeRewardsParent, CurrentGame.MainBoardData);
        // The list position is part of the text key: the first label gets key_info_popup_0, so the
        // order of TutorialTexts matters.
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = eventData.GetText($"key_info_popup_{i}");
        // Zip stops at the shorter list, so surplus pictures keep their sprite.
        foreach (var (picture, sprite) in InfoPictures.Zip(eventData.InfoPictures))
            picture.Sprite = sprite;
        EventPointIcon.Sprite = eventData.EventPoint;
        EnergyImage.Sprite = eventData.EnergyImage;
        // Runs after the loop because the common size depends on the final texts.
        Label.EqualizeFontSizes(TutorialTexts);
        ShowPartsOneByOne(NodesShownOneByOne).FireAndForget();
    }

    public override void OnCloseClicked()
    {
        Close();
        CurrentGame.Features!.BoardWeekHandler.OpenEventPopup();
    }
}
