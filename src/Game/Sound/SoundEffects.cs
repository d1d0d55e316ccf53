namespace RibbonRoom;

/// <summary>Plays a sound with one call.</summary>
public static class SoundEffects
{
    /// <param name="mergeLevel">Merges climb a ladder of notes.</param>
    public static void Play(SoundController.Sounds sound, int mergeLevel = 0) =>
        CurrentGame.SoundController?.PlayOneShot(sound, mergeLevel);

    public static void PlayButtonPress() => Play(SoundController.Sounds.ButtonPress);

    public static void PlayShopOpen() => Play(SoundController.Sounds.ShopOpen);
}
