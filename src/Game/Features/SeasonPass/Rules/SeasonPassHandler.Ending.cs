namespace RibbonRoom;

// The end of a season. Its popups pay as they tell: the presents, the last chance, the bank.
public sealed partial class SeasonPassHandler : IEventRunHandler
{
    public EventRun Turn => CurrentGame.Season is { IsOver: true } season ? new(0, IsJoined: true, season.Record.Removed) : default;

    public bool CanSayGoodbye => CurrentGame.IsHomeChosen && !CurrentGame.IsBoardShown;

    public GrantedRewards Settle()
    {
        Finish(CurrentGame.Season!.Record);
        return new([]);
    }

    public void SayGoodbye(GrantedRewards paid) => SeasonPassClicked();

    private static void Finish(SeasonPassItemEntity record)
    {
        if (record.IsFinished)
            return;
        record.IsFinished = true;
        EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
        if (TutorialController.Instance.ActiveIndex == TutorialIndex.SeasonIcon)
            Lessons.Finish(TutorialIndex.SeasonIcon);
        SaveBoard();
    }
}
