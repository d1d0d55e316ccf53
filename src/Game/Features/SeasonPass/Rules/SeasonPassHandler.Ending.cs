namespace RibbonRoom;

// The end of a season. Its popups pay as they tell: the presents, the last chance, the bank.
public sealed partial class SeasonPassHandler : ITurnHandler
{
    public Turn Turn =>
        Season is { Available: true, ActiveSeasonData: { } season, SeasonPassItemEntity: { } record }
            ? new(record.IsFinished ? 0 : season.EndTime, IsJoined: true, record.Removed)
            : default;

    public bool CanSayGoodbye => Live.IsHomeShown && !PopupManager.IsGameplayActive;

    public Payment Settle()
    {
        Season.FinishSeason();
        return new([]);
    }

    public void SayGoodbye(Payment paid) => SeasonPassClicked();
}
