namespace RibbonRoom;

/// <summary>Plays sounds through the current <see cref="SoundController"/>.</summary>
public static class SoundEffects
{
    /// <param name="mergeLevel">The level of a merge, which determines the pitch of its sound.</param>
    public static void Play(SoundController.Sounds sound, int mergeLevel = 0) => CurrentGame.SoundController?.PlaySound(sound, mergeLevel);

    public static void PlaySoundOfButtonPress() => Play(SoundController.Sounds.ButtonPress);

    public static void PlayShopOpeningSound() => Play(SoundController.Sounds.ShopOpen);
}
