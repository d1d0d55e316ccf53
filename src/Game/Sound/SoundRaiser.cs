namespace RibbonRoom;

/// <summary>Plays a sound with one call.</summary>
public static class SoundRaiser
{
    /// <param name="mergeLevel">Merges climb a ladder of notes.</param>
    public static void Raise(SoundController.Sounds sound, int mergeLevel = 0) => CurrentGame.Sound?.PlayOneShot(sound, mergeLevel);

    public static void RaiseButtonPress() => Raise(SoundController.Sounds.ButtonPress);

    public static void RaiseShopOpen() => Raise(SoundController.Sounds.ShopOpen);
}
