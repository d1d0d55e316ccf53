namespace RibbonRoom;

// Plays the sounds for events on the board.
public sealed partial class SoundController
    : IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.SpawnStarted>,
        IEventReceiver<BoardEvents.RemoveFromRewardsArea>,
        IEventReceiver<BoardEvents.RemoveFromInventory>,
        IEventReceiver<BoardEvents.AddToInventory>,
        IEventReceiver<BoardEvents.SellItem>,
        IEventReceiver<EntityUpdateEvents.LevelIncreased>
{
    private const float LevelUpDelaySeconds = 1;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        _settingsEntity = e.BoardEntity.Settings;
        GameMusic.IsMuted = _settingsEntity.IsMusicMuted;
    }

    public void OnEvent(BoardEvents.SpawnStarted e) => PlayOneShot(Sounds.BoardItemSpawn);

    public void OnEvent(BoardEvents.RemoveFromRewardsArea e) => PlayOneShot(Sounds.ItemMovedToBoard);

    public void OnEvent(BoardEvents.RemoveFromInventory e) => PlayOneShot(Sounds.ItemMovedToBoard);

    public void OnEvent(BoardEvents.AddToInventory e) => PlayOneShot(Sounds.ItemInInventory);

    public void OnEvent(BoardEvents.SellItem e) => PlayOneShot(Sounds.ItemSell);

    public void OnEvent(EntityUpdateEvents.LevelIncreased e) =>
        DelayedFunctionRunner.RunFunctionWithDelay(LevelUpDelaySeconds, () => PlayOneShot(Sounds.LevelUp));
}
