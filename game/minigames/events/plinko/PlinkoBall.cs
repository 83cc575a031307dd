namespace Blastrix;

/// <summary>A peg of the plinko board, which bounces whatever touches it.</summary>
public class PlinkoBall : Component, IContactListener
{
    const float Impulse = 12.5f;

    [Authored] ParticleSystem _hitParticle;

    void IContactListener.WhenContactBegan(Contact contact)
    {
        _hitParticle.Play();
        contact.Body?.AddForce(contact.Normal * Impulse, ForceMode.Impulse);
    }
}
