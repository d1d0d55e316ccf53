/*
 * Signals without data about flying currency pieces and skipped reward animations.
 */
namespace RibbonRoom.RewardAnimationEvents;

public record struct CurrencyPiecesLaunched : IBusEvent;

public record struct SkipRewardAnimations : IBusEvent;
