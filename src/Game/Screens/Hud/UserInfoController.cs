/*
 * Prepares the board screen's bar each time a board is initialised. It points the reward flights
 * at the bar's icons, initialises the bar, then gives the avatar and the experience controller the
 * same level data so that the two agree.
 */
namespace RibbonRoom;

/// <summary>The board screen's way to whichever top bar belongs to the board that is played.</summary>
public class UserInfoController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    public GameplayCollectableController GameplayCollectableController = null!;

    public GameplayCollectableController ActiveCollectableController => GameplayCollectableController;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        var master = MasterController.Instance;
        var bar = ActiveCollectableController;
        // Null on an event bar, which destroys its avatar at start.
        var avatar = bar.AvatarButtonController;
        master.Flights.AnimationEndTargets.SetGameplayTargets(
            bar.CoinImage.Node,
            bar.GemImage.Node,
            bar.EnergyImage.Node,
            avatar?.LevelProgressBackgroundImage.Node
        );
        bar.InitializeFromUserInfo(e);

        // A level-up still waiting for its popup supplies the level shown, taken from the event's
        // record if it has one and otherwise from the user's. With nothing waiting, the level data
        // of the event argument is used.
        var waiting = e.EventEntity?.TempLevelUpGameplayPopupInfo ?? e.BoardEntity.User.TempLevelUpPopupInfo;
        var level = (waiting.Set ? waiting.NewLevelData : null) ?? e.LevelData;
        if (e.BoardData.HasOwnEnergy())
            bar.EnergyImage.Sprite = e.BoardData.EnergyTopUI;
        avatar?.Initialize(level, e.BoardEntity, e.BoardData);
        ServiceLocator.Instance.Find<UserXPController>()?.Initialize(level, e.BoardData, e.EventEntity);
    }
}
