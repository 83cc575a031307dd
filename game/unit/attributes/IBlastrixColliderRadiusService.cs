namespace Blastrix;

/// <summary>Lets the unit grow and shrink, each by a factor of his own.</summary>
public interface IBlastrixColliderRadiusService
{
    void SetOriginalRadius(float radius);
    void AddRadiusMultiplication(object modifier, float factor);
    void RemoveRadiusMultiplication(object modifier);
    float GetCurrentRadius();
    CircleCollider GetCollider();
}
