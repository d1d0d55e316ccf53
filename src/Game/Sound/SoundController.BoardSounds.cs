namespace RibbonRoom;

// Plays the sounds for events on the board.
public sealed partial class SoundController
    : IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.SpawnStarted>,
        IEventReceiver<BoardEvents.RemoveFromRewardsArea>,
        IEventReceiver<BoardEvents.RemoveFromInventory>,
        IEventReceiver<BoardEvents.AddToInventory>,
        IEventReceiver<BoardEvents.SellItem>,
        IEventReceiver<PlayerDataEvents.LevelIncreased>
{
    private const float LevelUpDelaySeconds = 1;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _settingsEntity = e.BoardEntity.Settings;
        GameMusic.IsMuted = _settingsEntity.IsMusicMuted;
    }

    public void OnEvent(BoardEvents.SpawnStarted e) => PlaySoundOnce(Sounds.BoardItemSpawn);

    public void OnEvent(BoardEvents.RemoveFromRewardsArea e) => PlaySoundOnce(Sounds.ItemMovedToBoard);

    public void OnEvent(BoardEvents.RemoveFromInventory e) => PlaySoundOnce(Sounds.ItemMovedToBoard);

    public void OnEvent(BoardEvents.AddToInventory e) => PlaySoundOnce(Sounds.ItemInInventory);

    public void OnEvent(BoardEvents.SellItem e) => PlaySoundOnce(Sounds.ItemSell);

    public void OnEvent(PlayerDataEvents.LevelIncreased e) =>
        DelayedFunctionRunner.RunFunctionWithDelay(LevelUpDelaySeconds, () => PlaySoundOnce(Sounds.LevelUp));
}
