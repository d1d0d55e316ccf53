namespace RibbonRoom;

/// <summary>Explains a board week step by step, and leads back to its door.</summary>
public class BoardWeekInfoPopup : BasePopup, IEventDressed
{
    public List<Node> AnimateObjects = [];
    public List<Label> TutorialTexts = [];
    public List<Picture> InfoPictures = [];
    public Picture PointIcon = null!,
        EnergyImage = null!;
    public Node RewardParent = null!;

    public bool WearsEventDress => true;

    public override string GetName() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize()
    {
        var events = CurrentGame.Features!.BoardWeekHandler;
        if (events.Running is not { } week || events.GetEventData(week.Index) is not { } eventData)
        {
            Close();
            return;
        }
        TitleText!.Text = eventData.Text("key_event_name");
        week.Levels.GetLastLevelData().ShowPrizesIn(RewardParent, CurrentGame.MainBoard);
        foreach (var (i, text) in TutorialTexts.Index())
            text.Text = eventData.Text($"key_info_popup_{i}");
        foreach (var (picture, sprite) in InfoPictures.Zip(eventData.InfoPictures))
            picture.Sprite = sprite;
        (PointIcon.Sprite, EnergyImage.Sprite) = (eventData.EventPoint, eventData.EnergyImage);
        Label.Match(TutorialTexts);
        BringIn(AnimateObjects).Forget();
    }

    public override void ClosePopupClick()
    {
        Close();
        PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize());
    }
}
