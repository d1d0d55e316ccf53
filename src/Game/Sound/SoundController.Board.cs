/*
 * Turns board events into one-shot sounds, one fixed sound per event type. The board's
 * initialisation event plays nothing; it hands over the settings that the controller keeps in a
 * shared field.
 */
namespace RibbonRoom;

// What happens on the board is heard without anybody asking for it.
public sealed partial class SoundController
    : IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<BoardEvent.Spawning>,
        IEventReceiver<BoardEvent.RemoveFromRewardUI>,
        IEventReceiver<BoardEvent.RemoveFromInventory>,
        IEventReceiver<BoardEvent.AddToInventory>,
        IEventReceiver<BoardEvent.SellItemTrial>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>
{
    private const float LevelUpDelay = 1;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        _settingsEntity = e.BoardEntity.Settings;
        // Copied once per initialisation, so a later change of the setting does not reach the
        // music through this handler.
        GameMusic.IsMuted = _settingsEntity.IsMusicMuted;
    }

    public void OnEvent(BoardEvent.Spawning e) => PlayOneShot(Sounds.BoardItemSpawn);

    public void OnEvent(BoardEvent.RemoveFromRewardUI e) => PlayOneShot(Sounds.ItemMovedToBoard);

    public void OnEvent(BoardEvent.RemoveFromInventory e) => PlayOneShot(Sounds.ItemMovedToBoard);

    public void OnEvent(BoardEvent.AddToInventory e) => PlayOneShot(Sounds.ItemInInventory);

    public void OnEvent(BoardEvent.SellItemTrial e) => PlayOneShot(Sounds.ItemSell);

    /// <summary>
    /// PlayOneShot runs only when the delay of 1 has passed, so whatever it checks is checked then,
    /// not when the level rises.
    /// </summary>
    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e) =>
        DelayedFunctionRunner.RunFunctionWithDelay(LevelUpDelay, () => PlayOneShot(Sounds.LevelUp));
}
